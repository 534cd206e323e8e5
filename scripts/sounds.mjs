// Makes the sounds in public/client-assets/sounds/ anew: `node scripts/sounds.mjs`, with the program `lame` installed.
import { execFileSync } from 'node:child_process'
import { mkdirSync } from 'node:fs'
import { dirname } from 'node:path'

const rate = 44100
/**
 * The phase counts whole turns, not radians: from 0 to 1 is one period. The overtones of the bell
 * lie at 2.76 and 5.4 times the frequency, and such uneven multiples are what sounds metallic.
 */
const waves = {
  sine: phase => Math.sin(phase * 2 * Math.PI),
  bell: phase => 0.7 * Math.sin(phase * 2 * Math.PI) + 0.25 * Math.sin(phase * 5.52 * Math.PI) + 0.1 * Math.sin(phase * 10.8 * Math.PI),
  square: phase => 0.35 * Math.sign(0.5 - phase % 1),
  noise: () => Math.random() * 2 - 1,
}

// A note: [start in seconds, frequency, length, frequency at its end].
const pops = (...frequencies) => frequencies.map((frequency, index) => [index * 0.09, frequency, 0.12, frequency * 1.25])
/**
 * Notes longer than the step overlap, and a step of 0 makes a chord. run(0.1, 0.25, 659.3, 987.8)
 * gives [0, 659.3, 0.25] and [0.1, 987.8, 0.25].
 */
const run = (step, length, ...frequencies) => frequencies.map((frequency, index) => [index * step, frequency, length])
const pirori = run(0.07, 0.3, 1046.5, 1318.5, 1568, 2093)

const sounds = {
  'peldo/up': { notes: run(0.1, 0.25, 659.3, 987.8) },
  'peldo/down': { notes: run(0.1, 0.25, 987.8, 659.3) },
  'peldo/pope1': { notes: pops(520, 780) },
  'peldo/pope2': { notes: pops(620, 930) },
  'peldo/waon': { notes: run(0, 0.8, 523.3, 659.3, 784) },
  'peldo/popo': { notes: pops(600, 600) },
  'peldo/triple': { notes: run(0.11, 0.2, 880, 880, 1174.7) },
  'peldo/poi1': { notes: [[0, 500, 0.16, 1100]] },
  'peldo/poi2': { notes: [[0, 700, 0.16, 1500]] },
  'peldo/pirori': { notes: pirori },
  'peldo/pirori-wet': { notes: pirori, echo: 0.45 },
  'peldo/pirori-square-wet': { notes: pirori, wave: 'square', echo: 0.45 },
  'peldo/square-pico': { notes: run(0.06, 0.12, 1568, 2093), wave: 'square' },
  'peldo/reverved': { notes: run(0, 0.7, 880, 1318.5), wave: 'bell', echo: 0.6 },
  'peldo/ryukyu': { notes: run(0.11, 0.4, 523.3, 659.3, 698.5, 784, 987.8, 1046.5), wave: 'bell' },
  'peldo/kick': { notes: [[0, 170, 0.3, 45]] },
  'peldo/snare': { notes: [[0, 0, 0.2]], wave: 'noise' },
  'peldo/queue-jammed': { notes: run(0.2, 0.25, 440, 349.2, 440, 349.2), wave: 'square' },
  'merra/1': { notes: run(0.12, 0.6, 784, 1174.7), wave: 'bell' },
  'merra/2': { notes: run(0.12, 0.6, 1174.7, 880, 1318.5), wave: 'bell' },
  'merra/3': { notes: run(0, 0.9, 987.8, 1480), wave: 'bell' },
  'tavoriel/kick_gaba': { notes: [[0, 220, 0.35, 50]], drive: 6 },
  'tavoriel/kick_gaba2': { notes: [[0, 330, 0.35, 40]], drive: 12 },
}

for (const [name, sound] of Object.entries(sounds)) {
  const file = `public/client-assets/sounds/${name}.mp3`
  mkdirSync(dirname(file), { recursive: true })
  // The input is raw samples without a header, so these options must describe exactly what render
  // returns: 44.1 kHz, one channel, 16 bits.
  execFileSync('lame', ['--quiet', '-r', '-s', '44.1', '-m', 'm', '--bitwidth', '16', '-b', '64', '-', file], { input: render(sound) })
}

function render({ notes, wave = 'sine', echo = 0, drive = 0 }) {
  const end = Math.max(...notes.map(([start, , length]) => start + length))
  // The room behind the last note lets the echo fade: pirori ends at 0.51 seconds, and with an
  // echo the sound lasts 1.41.
  const samples = new Float64Array(Math.ceil((end + (echo ? 0.9 : 0.03)) * rate))
  for (const [start, from, length, to = from] of notes) {
    let phase = 0
    for (let index = 0; index < length * rate; index++) {
      const part = index / (length * rate)
      // The frequency glides by equal ratios: from 500 to 1100 it's about 742 halfway. Adding up
      // the phase sample by sample keeps the wave unbroken while it changes. The noise has
      // frequency 0, where 0 / 0 is NaN and becomes 1.
      phase += from * (to / from || 1) ** part / rate
      // The note rises within 4 milliseconds and reaches zero at its end, so neither edge clicks.
      const envelope = Math.min(1, index / (0.004 * rate)) * Math.exp(-4 * part) * (1 - part)
      samples[Math.floor(start * rate) + index] += waves[wave](phase) * envelope
    }
  }
  const delay = Math.floor(0.13 * rate)
  // The samples are changed in place from front to back, so the one 0.13 seconds earlier already
  // holds its own echo. An echo of 0.45 therefore returns at 0.45, 0.2, 0.09 and so on.
  samples.forEach((sample, index) => samples[index] = sample + (samples[index - delay] ?? 0) * echo)
  if (drive)
    samples.forEach((sample, index) => samples[index] = Math.tanh(sample * drive))
  // Scaling by the loudest sample gives every sound the same peak, 26000 of the possible 32767,
  // however many notes or echoes were added up.
  const loudest = samples.reduce((max, sample) => Math.max(max, Math.abs(sample)), 0)
  return Buffer.from(Int16Array.from(samples, sample => sample / loudest * 26000).buffer)
}
