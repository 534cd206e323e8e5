/**
 * Describes the channels that a sample world starts with, in a form that's easy to write by hand.
 * People appear by username and times as hours before now; addSamples in the endpoints turns these
 * into ids and dates, creates the channel, adds its followers and then writes its notes. Name and
 * description are copied as they stand.
 */
interface SampleChannel {
  by: string
  name: string
  description: string | null
  banner?: string
  followers: string[]
  /**
   * Written in this order, so the oldest belongs first: the last one decides when the channel was
   * last noted and where it ranks among the featured.
   */
  notes: { by: string, hoursAgo: number, text: string }[]
  /** which of the notes */
  pinned?: number
  /**
   * Takes effect only after the notes are written; left out, the channel is open.
   */
  isArchived?: boolean
}

/**
 * Every username must belong to a sample person. `pinned` counts from 0, so in the last channel 0
 * pins the question of 48 hours ago, not the newest note.
 */
export const sampleChannels: SampleChannel[] = [
  {
    by: 'suki',
    name: 'Songs for trains',
    description: null,
    banner: 'city',
    followers: ['suki', 'ida'],
    notes: [{ by: 'suki', hoursAgo: 90, text: 'One song a stop. I begin: something slow with brushes.' }],
  },
  {
    by: 'mira',
    name: 'Winter market',
    description: 'Who brings what. **Over**, and thank you all.',
    followers: ['mira', 'theo', 'noor'],
    notes: [{ by: 'theo', hoursAgo: 1900, text: 'Forty rolls, two hands. See you at eight.' }],
    isArchived: true,
  },
  {
    by: 'noor',
    name: 'Quiet pictures',
    description: 'Photographs of places where nothing happens.\n\nOne a day at most, no people, and tell us where you stood. Questions about cameras are welcome, quarrels about them are not.',
    banner: 'dunes',
    followers: ['noor', 'mira', 'ida', 'kofi'],
    notes: [
      { by: 'noor', hoursAgo: 70, text: 'Before you post: the early bus stop counts as a quiet place. The late one doesn\'t.' },
      { by: 'ida', hoursAgo: 22, text: 'An empty car park after rain. I stood there until somebody asked whether I was lost.' },
    ],
    pinned: 0,
  },
  {
    by: 'mira',
    name: 'Garden talk',
    description: 'Beds, balconies and one patient cactus. #gardening',
    banner: 'plant',
    followers: ['mira', 'noor', 'theo', 'ida', 'kofi'],
    notes: [
      { by: 'mira', hoursAgo: 48, text: 'What grows where you live, and what refuses to? Start with the refusals.' },
      { by: 'kofi', hoursAgo: 30, text: 'Coriander. It sees me and bolts.' },
      { by: 'theo', hoursAgo: 6, text: 'The sage has survived my care. I take no credit.' },
    ],
    pinned: 0,
  },
]
