// The drawings behind the sample pictures, as SVG. Everything is drawn from a few numbers, so it stays the same at each run.

function random(seed) {
  // Each call of random keeps its own state, so drawings don't disturb each other's numbers, and
  // the same seed brings the same row again. What a shape looks like hangs on the order in which
  // it takes its numbers: one more call in the middle changes what follows.
  let state = seed
  return () => {
    // Gives a whole number below 2147483648, which the next line turns into a fraction from 0 up
    // to, but not including, 1. Seed 3 leads to 1163074432 and so to about 0.54. The product can
    // exceed what a double holds exactly and is then rounded; exact arithmetic, as with BigInt,
    // would give other numbers and so other pictures.
    state = (state * 1103515245 + 12345) % 2147483648
    return state / 2147483648
  }
}

/**
 * Parts are painted in the order given, later ones over earlier ones, and go in as they are,
 * without escaping. A list of parts has to be spread by the caller: join would put commas between
 * the items of a nested array.
 */
function svg(width, height, ...parts) {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${parts.join('')}</svg>`
}

/**
 * Spreads the colours evenly from top to bottom: three of them stand at 0, 0.5 and 1. It takes at
 * least two, as a single one would divide 0 by 0. The gradient's id is fixed, so a picture should
 * hold one sky: with a second, both would refer to the same id.
 */
function sky(width, height, ...colours) {
  const stops = colours.map((colour, index) => `<stop offset="${index / (colours.length - 1)}" stop-color="${colour}"/>`)
  return `<defs><linearGradient id="sky" x2="0" y2="1">${stops.join('')}</linearGradient></defs><rect width="${width}" height="${height}" fill="url(#sky)"/>`
}

/**
 * Returns markup as a string, so discs can be joined with +. The numbers are written as they come,
 * which lets callers pass strings from toFixed.
 */
const disc = (x, y, r, colour, opacity = 1) => `<circle cx="${x}" cy="${y}" r="${r}" fill="${colour}" opacity="${opacity}"/>`

/** A ridge from side to side: sums of waves look like hills, with `jagged` like mountains. */
function ridge(width, height, top, swing, colour, seed, jagged = 0) {
  // The first ten numbers shape the five waves, and then each point takes one.
  const next = random(seed)
  // Each wave is a phase, a number of turns across the width, and a height. Later waves are
  // quicker and flatter: a swing of 60 gives heights of 60, 30, 20, 15 and 12. Together they could
  // reach almost 2.3 times the swing above or below the top, so leave room for that.
  const waves = Array.from({ length: 5 }, (_, index) => [next() * 6.28, (index + 1) * (0.7 + next() * 0.6), swing / (index + 1)])
  const points = []
  // The last point falls on the right edge because the widths in use are multiples of 8. With
  // another width the outline would slope down to the corner from the last point before the edge.
  for (let x = 0; x <= width; x += 8) {
    const y = waves.reduce((sum, [phase, speed, size]) => sum + Math.sin(phase + x / width * 6.28 * speed) * size, 0)
    // Moves the point up or down by at most half of jagged. The number is taken even when jagged
    // is 0, so changing it roughens the same hill and doesn't make a new one.
    points.push(`${x},${(top + y + (next() - 0.5) * jagged).toFixed(1)}`)
  }
  // Starts in the lower left corner and ends in the lower right one, so the ridge is filled down
  // to the bottom and hides what was drawn there before. That's why far ridges come before near
  // ones.
  return `<polygon fill="${colour}" points="0,${height} ${points.join(' ')} ${width},${height}"/>`
}

/**
 * Each star takes four numbers in a row: x, y, radius from 0.6 to 2.2 and opacity from 0.4 to 1. A
 * higher count therefore adds stars and leaves the earlier ones where they are.
 */
function stars(width, height, count, seed) {
  const next = random(seed)
  return Array.from({ length: count }, () => disc((next() * width).toFixed(), (next() * height).toFixed(), (0.6 + next() * 1.6).toFixed(1), '#fff', (0.4 + next() * 0.6).toFixed(2))).join('')
}

function firs(width, ground, count, size, colour, seed) {
  const next = random(seed)
  return Array.from({ length: count }, () => {
    // The trees stand at random places across the width and are 0.6 to 1.2 times the size. The
    // next line sets the foot up to 0.4 times the size below the ground line, so that they don't
    // stand in a row.
    const [x, h] = [next() * width, size * (0.6 + next() * 0.6)]
    const y = ground + next() * size * 0.4
    // Three triangles from the top down, each wider than the last and overlapping it. For a tree
    // 100 high the tips are 100, 72 and 44 above the foot, the lower edges 62, 34 and 6, and the
    // half widths 16, 21.6 and 27.2.
    return [0, 0.28, 0.56].map(step => `<polygon fill="${colour}" points="${x - h * (0.16 + step * 0.2)},${y - h * (0.62 - step)} ${x},${y - h * (1 - step)} ${x + h * (0.16 + step * 0.2)},${y - h * (0.62 - step)}"/>`).join('')
  }).join('')
}

function skyline(width, ground, seed) {
  const next = random(seed)
  let parts = ''
  // Begins left of the picture, so that the first house is cut by the edge. The loop has no step
  // of its own: x moves on at the end of the body, by the house's width and a gap of up to 6.
  for (let x = -10; x < width;) {
    // These hide the w and h of the whole picture, declared further down: here they are one
    // house's width, from 40 to 110, and its height, from 90 to 350.
    const [w, h] = [40 + next() * 70, 90 + next() * 260]
    // The extra 200 carry the house on below the ground line. In the city scene the ground is at
    // 620, so the walls reach 820, past the lower edge at 800, and the dark band painted
    // afterwards covers their feet.
    parts += `<rect x="${x}" y="${ground - h}" width="${w}" height="${h + 200}" fill="hsl(${235 + next() * 20} 30% ${12 + next() * 8}%)"/>`
    // Windows are 6 wide and 13 apart, starting 8 from the left wall, and the limit leaves at
    // least 4 at the right. A house 40 wide gets two columns, at 8 and 21.
    for (let wx = x + 8; wx < x + w - 10; wx += 13) {
      for (let wy = ground - h + 12; wy < ground - 10; wy += 18) {
        // Somewhat less than half of the windows are lit. A lit one takes a second number for its
        // opacity, so another threshold would change not just the lights but also the houses that
        // follow.
        if (next() > 0.55)
          parts += `<rect x="${wx}" y="${wy}" width="6" height="9" fill="#ffd98a" opacity="${0.4 + next() * 0.6}"/>`
      }
    }
    x += w + next() * 6
  }
  return parts
}

/**
 * x and y are the middle of the round part, not of the whole balloon: it reaches r above that
 * point and about 2r below, where the basket ends. With y 260 and r 110 it spans from 150 to about
 * 479. The path has minus signs written before some values, so r must be positive.
 */
function balloon(x, y, r, colour, stripe) {
  return `<g transform="translate(${x} ${y})"><path d="M${-r} 0a${r} ${r} 0 0 1 ${2 * r} 0c0 ${r * 0.7}-${r * 0.7} ${r}-${r * 0.8} ${r * 1.4}h${-r * 0.4}c0-${r * 0.4}-${r * 0.8}-${r * 0.7}-${r * 0.8}-${r * 1.4}" fill="${colour}"/><ellipse rx="${r * 0.42}" ry="${r}" fill="${stripe}"/><path d="M${-r * 0.2} ${r * 1.4}v${r * 0.3}M${r * 0.2} ${r * 1.4}v${r * 0.3}" stroke="#5b4636" stroke-width="2"/><rect x="${-r * 0.24}" y="${r * 1.65}" width="${r * 0.48}" height="${r * 0.34}" rx="3" fill="#8a5a35"/></g>`
}

const wide = [1200, 800]
const [w, h] = wide
/**
 * For the pictures in the common size. Width and height go along beside the markup, so a reader
 * needn't parse them out of it. Pictures in another shape, such as plant and lighthouse, build the
 * same three fields by hand.
 */
const scene = (...parts) => ({ width: w, height: h, svg: svg(w, h, ...parts) })

/**
 * Drawn once, when the module loads, so the helpers and constants they use at once must stand
 * above. Parts go from back to front: dawn lays sky, sun, three ridges with tops at 480, 560 and
 * 660, and then the firs. The order also makes shapes: the crescent in night is a bright disc with
 * a dark one laid over it, slightly up and to the left.
 */
export const scenes = {
  dawn: scene(
    sky(w, h, '#4b5d94', '#c98ba5', '#ffd9a8'),
    disc(820, 430, 70, '#fff3d6'),
    ridge(w, h, 480, 70, '#8d7ca6', 3, 14),
    ridge(w, h, 560, 60, '#66608f', 8, 10),
    ridge(w, h, 660, 40, '#3f4573', 21, 4),
    firs(w, 760, 60, 110, '#262c50', 5),
  ),
  night: scene(
    sky(w, h, '#070b24', '#1d2a5c', '#4a5a96'),
    stars(w, 520, 220, 7),
    disc(930, 170, 62, '#f4f1dc'),
    disc(905, 155, 58, '#0d1437'),
    ridge(w, h, 540, 80, '#25356b', 15, 18),
    ridge(w, h, 640, 50, '#182450', 4, 8),
    firs(w, 740, 70, 130, '#0a1130', 9),
  ),
  sea: scene(
    sky(w, h, '#ff9a76', '#ffc98f', '#ffe9c2'),
    disc(600, 460, 110, '#fff6df'),
    `<rect y="460" width="${w}" height="340" fill="#2f6f8f"/>`,
    ...Array.from({ length: 16 }, (_, index) => `<rect x="${600 - 120 + (index * 37) % 60 - index * 4}" y="${474 + index * 19}" width="${170 + index * 9}" height="6" rx="3" fill="#ffdfae" opacity="${0.75 - index * 0.035}"/>`),
    `<path d="M250 560h170l-34 44h-104z" fill="#20384a"/><path d="M330 380v172h-92zM340 402v150h78z" fill="#fff8ec"/>`,
  ),
  forest: scene(
    sky(w, h, '#cfe6df', '#eef5ea'),
    firs(w, 470, 80, 190, '#a9cdbf', 2),
    firs(w, 590, 60, 240, '#6fa592', 13),
    firs(w, 740, 40, 310, '#39735f', 6),
    ridge(w, h, 760, 16, '#24503f', 12),
  ),
  city: scene(
    sky(w, h, '#1b1440', '#6c3f7a', '#f09a7d'),
    stars(w, 260, 70, 31),
    disc(240, 210, 46, '#ffe9cf'),
    skyline(w, 620, 17),
    `<rect y="700" width="${w}" height="100" fill="#120f2b"/>`,
  ),
  dunes: scene(
    sky(w, h, '#6cb7d8', '#cdeaf0'),
    disc(210, 170, 58, '#fff7da'),
    ridge(w, h, 470, 70, '#f0c98b', 42),
    ridge(w, h, 560, 80, '#e0a763', 19),
    ridge(w, h, 690, 50, '#c98445', 27),
    `<path d="M880 560c10-46 18-46 22 0M902 530c26-30 40-24 26 12M880 536c-26-26-40-16-26 14" stroke="#3f7a52" stroke-width="15" stroke-linecap="round" fill="none"/>`,
  ),
  balloons: scene(
    sky(w, h, '#7fc4e8', '#d9f0f5', '#fff3dc'),
    ridge(w, h, 620, 50, '#9ccf9f', 33),
    ridge(w, h, 700, 36, '#5fa774', 10),
    balloon(330, 260, 110, '#e4574c', '#ffd166'),
    balloon(720, 370, 76, '#3d7ea6', '#f4f1de'),
    balloon(980, 190, 56, '#7b5ea7', '#f2a65a'),
    balloon(560, 130, 34, '#2a9d8f', '#e9c46a'),
  ),
  coffee: scene(
    `<rect width="${w}" height="${h}" fill="#d9b48f"/>`,
    ...Array.from({ length: 9 }, (_, index) => `<rect y="${index * 92}" width="${w}" height="3" fill="#b98f67" opacity=".7"/>`),
    `<ellipse cx="560" cy="430" rx="300" ry="292" fill="#8a6243" opacity=".35"/>`,
    disc(540, 410, 290, '#fdf8f0'),
    disc(540, 410, 262, '#efe5d6'),
    `<path d="M700 300c150-40 190 200 10 190" stroke="#fdf8f0" stroke-width="44" fill="none"/>`,
    disc(540, 410, 190, '#fffdf9'),
    disc(540, 410, 166, '#6f4526'),
    `<path d="M540 500c-90-60-110-110-70-142 30-24 60-4 70 22 10-26 40-46 70-22 40 32 20 82-70 142z" fill="#f3dfc1"/>`,
    `<rect x="930" y="200" width="26" height="420" rx="13" fill="#c9ced6" transform="rotate(12 940 400)"/><ellipse cx="985" cy="210" rx="36" ry="58" fill="#d8dde4" transform="rotate(12 985 210)"/>`,
  ),
  plant: {
    width: 800,
    height: 1100,
    svg: svg(800, 1100, `<rect width="800" height="1100" fill="#f3ece2"/><rect y="860" width="800" height="240" fill="#d8c3a5"/>`, ...[-64, -38, -14, 12, 36, 62].map((angle, index) => `<g transform="rotate(${angle} 400 720)"><path d="M400 720C300 560 320 400 400 ${250 + index % 2 * 70}c80 ${150 - index % 2 * 70} 100 310 0 470z" fill="hsl(${145 + index * 5} 38% ${32 + index * 4}%)"/><path d="M400 710V300" stroke="#e5efe0" stroke-width="4" opacity=".5"/></g>`), `<path d="M270 700h260l-34 230H304z" fill="#c8643c"/><rect x="254" y="676" width="292" height="56" rx="10" fill="#da7a4e"/>`),
  },
  lighthouse: {
    width: 800,
    height: 1200,
    svg: svg(800, 1200, sky(800, 1200, '#16324f', '#3f7ca0', '#f7c59f'), stars(800, 420, 70, 3), `<polygon points="430,330 800,220 800,400" fill="#fff3c4" opacity=".35"/><rect y="900" width="800" height="300" fill="#1d4a63"/><path d="M60 960c120-150 560-170 700 0l40 240H0z" fill="#33424f"/><path d="M350 380h100l40 520H310z" fill="#f8f4ec"/>`, ...[0, 1, 2].map(index => `<path d="M${342 - index * 12} ${490 + index * 150}h${116 + index * 24}l6 78H${336 - index * 12}z" fill="#d1495b"/>`), `<rect x="340" y="366" width="120" height="22" rx="4" fill="#22303c"/><rect x="362" y="296" width="76" height="72" fill="#ffe9a8"/><path d="M346 300l54-60 54 60z" fill="#d1495b"/>`),
  },
  waves: scene(
    sky(w, h, '#f6f1ff', '#ffe3ef'),
    ...['#b8c0ff', '#9fa8f5', '#8a8ee8', '#7574d6', '#5e5ab8', '#454193'].map((colour, index) => ridge(w, h, 220 + index * 100, 54 - index * 3, colour, 50 + index * 7)),
  ),
  bread: scene(
    `<rect width="${w}" height="${h}" fill="#3d4a52"/>`,
    `<rect x="120" y="180" width="960" height="500" rx="40" fill="#a9744a"/><rect x="150" y="210" width="900" height="440" rx="26" fill="#bd875a"/>`,
    `<ellipse cx="580" cy="420" rx="340" ry="170" fill="#c77f3a"/><ellipse cx="570" cy="404" rx="318" ry="146" fill="#dd9a50"/>`,
    ...[-190, -70, 50, 170].map(shift => `<path d="M${540 + shift} 300q60 100 10 210" stroke="#f8dfb5" stroke-width="26" stroke-linecap="round" fill="none"/>`),
  ),
}

/** An animal's face: ears, head, muzzle and eyes on a plain ground. */
function face({ ground, fur, inner, ears, muzzle = '#fff', mask = '' }) {
  // Each function draws one ear, with side -1 for the left and 1 for the right. Offsets from the
  // middle at 200 are multiplied by side, which mirrors the ear: round ones sit at 108 and 292. A
  // new kind needs an entry here, since a name that isn't in this object makes the call fail.
  const earShapes = {
    round: side => disc(200 + side * 92, 116, 46, fur) + disc(200 + side * 92, 116, 24, inner),
    // The outline has the colour of the fur: it rounds the corners and makes the ear 7 larger on
    // each side.
    pointed: side => `<path d="M${200 + side * 124} 60l${-side * 100} 50 ${side * 84} 84z" fill="${fur}" stroke="${fur}" stroke-width="14" stroke-linejoin="round"/><path d="M${200 + side * 112} 86l${-side * 56} 30 ${side * 46} 46z" fill="${inner}"/>`,
    // Both ellipses turn by 10 degrees about the same point low in the ear, away from the middle,
    // so the inner one stays in place within the outer.
    long: side => `<ellipse cx="${200 + side * 54}" cy="74" rx="30" ry="84" fill="${fur}" transform="rotate(${side * 10} ${200 + side * 54} 140)"/><ellipse cx="${200 + side * 54}" cy="80" rx="14" ry="60" fill="${inner}" transform="rotate(${side * 10} ${200 + side * 54} 140)"/>`,
    // The centres lie close to the edge of the head, which is painted later and hides about half
    // of each ear.
    small: side => disc(200 + side * 112, 150, 26, fur) + disc(200 + side * 112, 150, 13, inner),
  }
  // The order matters: the head covers the roots of the ears, and the mask lies on the fur but
  // under muzzle and eyes, so the panda's patches surround its eyes and don't hide them. Both
  // glints sit 5 to the right of and 5 above the eye's centre, as from one light. The ground comes
  // first as a rect of its own, in a form that bare looks for.
  return svg(400, 400, `<rect width="400" height="400" fill="${ground}"/>`, earShapes[ears](-1), earShapes[ears](1), `<ellipse cx="200" cy="222" rx="132" ry="120" fill="${fur}"/>`, mask, `<ellipse cx="200" cy="268" rx="66" ry="50" fill="${muzzle}"/>`, disc(148, 212, 14, '#2b2430'), disc(252, 212, 14, '#2b2430'), disc(153, 207, 5, '#fff'), disc(257, 207, 5, '#fff'), `<ellipse cx="200" cy="246" rx="19" ry="13" fill="#2b2430"/><path d="M200 258v18m-26 6q26 22 52 0" stroke="#2b2430" stroke-width="7" stroke-linecap="round" fill="none"/>`)
}

/**
 * Plain markup without sizes, kept apart from faces because bare needs it by the short name. A
 * muzzle that isn't given is white, and without a mask nothing is drawn between head and muzzle.
 */
const portraits = {
  fox: face({ ground: '#ffe0c2', fur: '#e5743a', inner: '#5a3325', ears: 'pointed', mask: '<path d="M70 240q60 100 130 104 70-4 130-104-60 6-84 40-20 26-46 26t-46-26q-24-34-84-40z" fill="#fff4e6"/>' }),
  bear: face({ ground: '#cfe8d5', fur: '#8a5a3c', inner: '#d9a679', ears: 'round', muzzle: '#ecd3b4' }),
  cat: face({ ground: '#d6d9ff', fur: '#6d7188', inner: '#f4a9b0', ears: 'pointed', muzzle: '#f3f3f8', mask: '<path d="M200 104v54m-26-48 6 44m46-44-6 44" stroke="#4c5068" stroke-width="10" stroke-linecap="round"/>' }),
  rabbit: face({ ground: '#ffd9e2', fur: '#f7f3ee', inner: '#f6a9b8', ears: 'long', muzzle: '#fffdfa' }),
  otter: face({ ground: '#bfe3ee', fur: '#7b5640', inner: '#5d3f2e', ears: 'small', muzzle: '#e8cfb2' }),
  panda: face({ ground: '#e4efc8', fur: '#fbfaf6', inner: '#2f2b33', ears: 'round', muzzle: '#fff', mask: '<ellipse cx="146" cy="214" rx="34" ry="42" fill="#3a3540" transform="rotate(24 146 214)"/><ellipse cx="254" cy="214" rx="34" ry="42" fill="#3a3540" transform="rotate(-24 254 214)"/><circle cx="148" cy="212" r="19" fill="#fff"/><circle cx="252" cy="212" r="19" fill="#fff"/>' }),
  frog: face({ ground: '#fff1b8', fur: '#6bb36a', inner: '#8ccf86', ears: 'round', muzzle: '#d8f0c9' }),
  mouse: face({ ground: '#e9d9f5', fur: '#a7a1b5', inner: '#f3b9c4', ears: 'round', muzzle: '#f2eff7' }),
  koala: face({ ground: '#ffd7b0', fur: '#8f9bab', inner: '#dfe5ee', ears: 'round', muzzle: '#c3ccd8' }),
  tiger: face({ ground: '#c9ecdf', fur: '#f0a03c', inner: '#fbe3bd', ears: 'round', muzzle: '#fff6e6', mask: '<path d="M200 106v40m-34-34 8 30m60-30-8 30M74 210l38 8M72 246l36-4M326 210l-38 8M328 246l-36-4" stroke="#3a2a1c" stroke-width="11" stroke-linecap="round"/>' }),
}

/**
 * Turns each portrait into the form that scenes has, under a prefixed name: fox becomes face-fox.
 * The 400 here repeats the size that face draws in, so the two must change together.
 */
export const faces = Object.fromEntries(Object.entries(portraits).map(([name, drawing]) => [`face-${name}`, { width: 400, height: 400, svg: drawing }]))

/**
 * A round head that leaves 3 free on each side of the 64 square. The features are painted over it
 * in the order given.
 */
const smile = (colour, ...features) => svg(64, 64, disc(32, 32, 29, colour), ...features)
/**
 * Draws the stroke and no filling: without fill="none" SVG would fill open curves such as mouths
 * with black.
 */
const line = (path, colour = '#4a2c12', width = 4) => `<path d="${path}" stroke="${colour}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" fill="none"/>`
/**
 * Takes the ground away, so that the animal stands on nothing and can be laid over other things.
 * It matches the rect exactly as face writes it, with width before height: if that changes, the
 * replacement finds nothing and the ground silently stays.
 */
const bare = name => portraits[name].replace(/<rect width="400" height="400"[^>]*>/, '')

/**
 * Most are drawn in a square of 64, but otter, foxy and meow keep the 400 of the portraits. Their
 * viewBox lets them scale like the rest; whoever takes the shapes out of the svg element must
 * scale them by other factors, as loops does.
 */
export const emojis = {
  party: smile('#ffcc4d', line('M18 30q5-7 10 0M36 30q5-7 10 0'), line('M20 41q12 13 24 0'), '<path d="M32-2l13 19H19z" fill="#e4574c"/><circle cx="32" cy="2" r="4" fill="#3d7ea6"/>', disc(8, 14, 3, '#2a9d8f'), disc(57, 18, 3, '#7b5ea7'), disc(55, 50, 3, '#e4574c')),
  thinking_hard: smile('#ffcc4d', disc(23, 27, 4, '#4a2c12'), disc(43, 27, 4, '#4a2c12'), line('M17 17l10-2M38 18q5-4 10 0'), line('M24 42h14'), '<path d="M14 58q0-14 12-12l10-2q4 4-2 6l8 2q2 8-10 10z" fill="#f4a93a"/>'),
  sleepy: smile('#b9d7f5', line('M16 30h12M36 30h12', '#29435c'), disc(32, 44, 5, '#29435c'), line('M46 6h10l-10 12h10', '#29435c', 3)),
  hug: smile('#ffcc4d', line('M17 28q5-7 10 0M37 28q5-7 10 0'), line('M19 38q13 15 26 0'), disc(8, 46, 8, '#f4a93a'), disc(56, 46, 8, '#f4a93a')),
  love_it: svg(64, 64, '<path d="M32 58C6 40 2 24 9 14c7-9 19-7 23 3 4-10 16-12 23-3 7 10 3 26-23 44z" fill="#e4485c"/><path d="M16 20q2-6 8-6" stroke="#ffb3bd" stroke-width="5" stroke-linecap="round" fill="none"/>'),
  ship_it: svg(64, 64, '<path d="M6 42h52l-8 16H14z" fill="#3d7ea6"/><path d="M30 6v32H12zM36 12v26h16z" fill="#f4a93a"/>'),
  yes: svg(64, 64, '<rect x="4" y="4" width="56" height="56" rx="14" fill="#2a9d5f"/>', line('M17 33l10 11 20-24', '#fff', 8)),
  no: svg(64, 64, '<rect x="4" y="4" width="56" height="56" rx="14" fill="#d1495b"/>', line('M20 20l24 24M44 20L20 44', '#fff', 8)),
  otter: bare('otter'),
  foxy: bare('fox'),
  meow: bare('cat'),
  feather: svg(64, 64, '<path d="M10 56C14 26 30 8 56 6c0 26-16 40-38 42z" fill="#7b9acc"/>', line('M10 56L44 18', '#3f5b8a', 3)),
  wow: smile('#f2a65a', disc(22, 26, 5, '#4a2c12'), disc(42, 26, 5, '#4a2c12'), disc(32, 44, 8, '#4a2c12')),
  coffee_time: svg(64, 64, '<path d="M10 26h36v18q0 14-14 14h-8q-14 0-14-14z" fill="#8a5a3c"/><path d="M46 30q14-2 10 10-2 7-11 7" stroke="#8a5a3c" stroke-width="6" fill="none"/>', line('M20 18q-4-6 0-12M32 18q-4-6 0-12', '#b9a492', 4)),
}

/** The sign of the client: a note that smiles. */
const sign = (colour, face) => [`<path d="M128 50c46 0 80 30 80 70s-34 70-80 70c-9 0-18-1-26-4-12 12-28 19-46 20 9-10 14-21 15-33-14-13-23-32-23-53 0-40 34-70 80-70z" fill="${colour}"/>`, disc(100, 112, 11, face), disc(156, 112, 11, face), line('M96 140q32 30 64 0', face, 11)].join('')

/**
 * The gradient runs from corner to corner, and the square has rounded corners of its own, with
 * nothing behind them. The same markup serves as the favicon in signs.
 */
export const logo = svg(256, 256, '<defs><linearGradient id="g" x2="1" y2="1"><stop stop-color="#8a7bff"/><stop offset="1" stop-color="#4f6df5"/></linearGradient></defs><rect width="256" height="256" rx="60" fill="url(#g)"/>', sign('#fff', '#4a45b8'))

/**
 * Unlike the logo, the ground fills the square up to its corners. It comes from sky, which needs
 * two colours or more: that's why the plain white icon names white twice.
 */
const appIcon = (colours, ...parts) => svg(256, 256, sky(256, 256, ...colours), ...parts)
/**
 * A pale sheet over the upper part, 104 deep at the sides and 126 in the middle. It has to be the
 * last part, so that it lies over the sign too.
 */
const shine = '<path d="M0 0h256v104q-128 44-256 0z" fill="#fff" opacity=".28"/>'

/** What a phone can show for the app. */
export const appIcons = {
  bird_blue: appIcon(['#3fb4f5', '#1b95e0'], sign('#fff', '#1670ad')),
  gray: appIcon(['#8b919c', '#666c78'], sign('#fff', '#4b505a')),
  green_blue: appIcon(['#43d69a', '#2f8fe0'], sign('#fff', '#1f6d8a')),
  lime: appIcon(['#b6e04a', '#8bc727'], sign('#fff', '#56801a')),
  mustard: appIcon(['#e8b931', '#c99212'], sign('#fff', '#8a630b')),
  orange: appIcon(['#ff9d4d', '#f4741e'], sign('#fff', '#b04a09')),
  pink: appIcon(['#f57ba8', '#eb5a8f'], sign('#fff', '#b02f61')),
  purple_dark: appIcon(['#3d2d70', '#231846'], sign('#c9b8ff', '#231846')),
  purple: appIcon(['#9a7bff', '#7650ea'], sign('#fff', '#4f2fb5')),
  billboard: appIcon(['#20283f', '#46567f'], '<path d="M84 196v60M172 196v60" stroke="#141a2b" stroke-width="14"/><rect x="20" y="40" width="216" height="164" rx="10" fill="#f9d65c"/>', `<g transform="translate(38 30) scale(.7)">${sign('#20283f', '#f9d65c')}</g>`, ...[46, 100, 156, 210].map(x => disc(x, 40, 8, '#fff7d6'))),
  pink_grad: appIcon(['#ffb199', '#f54ea2', '#a53fd0'], sign('#fff', '#a5357f')),
  blue_grad: appIcon(['#67e0f0', '#4f7df5', '#4b3fd0'], sign('#fff', '#3744b0')),
  chan: appIcon(['#ffd9e6', '#ffb3cd'], '<path d="M58 96L44 36l52 28zM198 96l14-60-52 28z" fill="#fff"/>', sign('#fff', '#b02f61'), disc(80, 138, 12, '#ff9dbf'), disc(176, 138, 12, '#ff9dbf')),
  inverted: appIcon(['#fff', '#fff'], sign('#eb5a8f', '#fff')),
  tree: appIcon(['#bfe6f5', '#e7f6e2'], '<path d="M0 206q128-30 256 0v50H0z" fill="#79b36b"/><rect x="116" y="170" width="24" height="66" fill="#8a5a3c"/>', sign('#3f8f55', '#fff')),
  ios6: appIcon(['#f7a3c2', '#d83f7c'], sign('#fff', '#a02a59'), shine),
  ios6_dar: appIcon(['#5b616d', '#15181f'], sign('#e7eaf0', '#15181f'), shine),
  ios6_or: appIcon(['#ffc27a', '#e0660f'], sign('#fff', '#9c4408'), shine),
  graffiti: appIcon(['#a5533f', '#8d4433'], ...Array.from({ length: 8 }, (_, row) => `<path d="M0 ${row * 32}h256${[0, 1, 2, 3].map(column => `M${column * 64 + (row % 2) * 32} ${row * 32}v32`).join('')}" stroke="#c98b78" stroke-width="4" fill="none"/>`), `<g transform="rotate(-8 128 128)">${sign('#3de0c8', '#2a1a4a')}</g>`, line('M78 188v30M112 192v40M170 180v26', '#3de0c8', 7)),
}

/**
 * The shadow is painted first and so stays under whatever the badge shows.
 */
const badge = (...parts) => svg(256, 256, '<ellipse cx="128" cy="226" rx="76" ry="10" fill="#7d86a8" opacity=".25"/>', ...parts)
/**
 * Shared by the three badges, which put different faces on it. Its flat base is at 186 and the
 * shadow begins at 216, so it seems to float. The features have to follow it in the list, or it
 * would cover them.
 */
const cloud = '<path d="M70 186a42 42 0 0 1-4-84 62 62 0 0 1 118-10 48 48 0 0 1 6 94z" fill="#c3cdf5"/>'

/** Small pictures with a fixed address, by file name without its ending. */
export const signs = {
  'public/static-assets/user-unknown': { size: 256, svg: svg(256, 256, '<rect width="256" height="256" fill="#cdd3e2"/>', disc(128, 100, 46, '#f2f4fa'), '<path d="M36 256c0-64 40-94 92-94s92 30 92 94z" fill="#f2f4fa"/>') },
  'public/favicon': { size: 64, svg: logo },
  'instance/files/static-assets/badges/info': { size: 256, svg: badge(cloud, disc(104, 132, 8, '#55608f'), disc(152, 132, 8, '#55608f'), line('M110 154q18 14 36 0', '#55608f', 7)) },
  'instance/files/static-assets/badges/error': { size: 256, svg: badge(cloud, line('M96 124l16 14M112 124l-16 14M144 124l16 14M160 124l-16 14M110 162q18-14 36 0', '#55608f', 7), '<path d="M120 190l-14 26h16l-8 24 30-34h-16l10-16z" fill="#f2b84b"/>') },
  'instance/files/static-assets/badges/not-found': { size: 256, svg: badge(cloud, disc(104, 128, 8, '#55608f'), disc(152, 128, 8, '#55608f'), disc(128, 156, 9, '#55608f'), '<path d="M196 40q20-16 30 4 6 16-14 24v12" stroke="#8a7bff" stroke-width="10" stroke-linecap="round" fill="none"/><circle cx="212" cy="98" r="6" fill="#8a7bff"/>') },
}

/**
 * The ear is drawn around its own zero point, then turned and then moved, so the turn happens in
 * place. With the transforms the other way round it would swing about the picture's corner. A
 * negative turn leans to the left: a pair takes opposite turns and places equally far from 64,
 * such as 42 and 86.
 */
const ear = (x, turn, colour, inner) => `<g transform="translate(${x} 34) rotate(${turn})"><path d="M-13 10L0-20 13 10z" fill="${colour}"/><path d="M-7 8L0-10 7 8z" fill="${inner}"/></g>`
function around(count, draw) {
  return Array.from({ length: count }, (_, index) => {
    const angle = index / count * Math.PI * 2
    return draw((64 + Math.cos(angle) * 34).toFixed(1), (64 + Math.sin(angle) * 34).toFixed(1), index)
  })
}

/** What people lay over their pictures: those reach from 32 to 96. */
export const decorations = {
  'crown': svg(128, 128, '<path d="M40 40l-6-26 16 12 14-18 14 18 16-12-6 26z" fill="#f5c542" stroke="#c79212" stroke-width="2"/>', disc(64, 30, 4, '#e0527a')),
  'party-hat': svg(128, 128, '<path d="M42 40L70 0l16 42q-22 8-44-2z" fill="#8a7bff"/>', disc(62, 24, 3, '#fff'), disc(72, 34, 3, '#fff'), disc(58, 36, 3, '#fff'), disc(70, 2, 6, '#f5c542')),
  'cat-ears': svg(128, 128, ear(42, -22, '#4a4458', '#f2a7bd'), ear(86, 22, '#4a4458', '#f2a7bd')),
  'bunny-ears': svg(128, 128, ...[[50, -10], [78, 10]].map(([x, turn]) => `<g transform="translate(${x} 22) rotate(${turn})"><ellipse rx="8" ry="22" fill="#f2ece6"/><ellipse rx="4" ry="15" fill="#f2b3c4"/></g>`)),
  'wreath': svg(128, 128, ...around(18, (x, y, index) => disc(x, y, 6, index % 2 ? '#6fa86a' : '#4f8a58')), ...around(6, (x, y) => disc(x, y, 4, '#f2849e'))),
  'snow': svg(128, 128, ...around(12, (x, y, index) => disc(x, y, 2 + index % 3, '#fff'))),
  'halo': svg(128, 128, '<ellipse cx="64" cy="24" rx="26" ry="8" fill="none" stroke="#ffe27a" stroke-width="5"/>'),
  'glasses': svg(128, 128, '<g fill="#1d2433" fill-opacity=".75" stroke="#1d2433" stroke-width="3"><circle cx="51" cy="60" r="10"/><circle cx="77" cy="60" r="10"/><path d="M61 60h6" /></g>'),
}

function poster(width, height, colours, title, text, ...parts) {
  return svg(
    width,
    height,
    sky(width, height, ...colours),
    ...parts,
    `<g fill="#fff" font-family="Georgia,serif" text-anchor="middle"><text x="${width / 2}" y="${height / 2}" font-size="${Math.min(40, height * 0.4)}">${title}</text>`,
    `<text x="${width / 2}" y="${height / 2 + Math.min(40, height * 0.34)}" font-size="${Math.min(20, height * 0.2)}">${text}</text></g>`,
  )
}

/** What the sample instance advertises, one for each place. */
export const ads = {
  bakery: poster(300, 300, ['#6b3f2a', '#c77f3a'], 'Warm bread', 'Sundays at eleven', disc(150, 300, 70, '#dd9a50'), disc(70, 310, 50, '#bd875a'), disc(235, 310, 54, '#c98b52')),
  boats: poster(600, 80, ['#16324f', '#3f7ca0'], 'Boats for hire', 'By the old lighthouse', ridge(600, 80, 70, 6, '#2a5a7c', 3, 6)),
  concert: poster(600, 250, ['#1d2a5c', '#4a5a96'], 'Music under the stars', 'Every Friday in the park', stars(600, 110, 40, 3), ridge(600, 250, 215, 20, '#131b3f', 5, 8)),
}

/**
 * One full swing between -1 and 1 while t goes from 0 to 1. It ends where it began, so a loop
 * closes without a jump. The shift is a part of a turn: with 0.25 it starts at its peak.
 */
const wave = (t, shift = 0) => Math.sin((t + shift) * Math.PI * 2)

/** Short loops: each gives its picture at a time from 0 to 1. */
export const loops = {
  // The svg tags, opening and closing, are stripped so that the otter's shapes can be moved as a
  // group. They keep their 400 units, which the scale of .5 makes 200. The arm ends at 272, 170
  // and turns about that point, up to 24 degrees each way, so it waves from its lower end.
  hello: t => svg(320, 240, '<rect width="320" height="240" fill="#ffe0c2"/>', `<g transform="translate(60 30) scale(.5)">${bare('otter').replace(/<\/?svg[^>]*>/g, '')}</g>`, `<g transform="rotate(${wave(t) * 24} 272 170)"><rect x="262" y="90" width="20" height="80" rx="10" fill="#7b5640"/>${disc(272, 84, 20, '#7b5640')}</g>`),
  // Hue and rotation make one full turn, and each scrap falls by the picture's height and wraps
  // around, so the end matches the start. Scrap 5 begins at 185 and is at 65 when t is 0.5. The
  // head hops twice in a loop, because the absolute value turns the lower half of the swing
  // upwards too.
  party: t => svg(320, 240, `<rect width="320" height="240" fill="hsl(${t * 360} 70% 82%)"/>`, ...Array.from({ length: 26 }, (_, index) => `<rect x="${(index * 53) % 320}" y="${((index * 37) + t * 240) % 240}" width="9" height="9" fill="hsl(${index * 47} 75% 55%)" transform="rotate(${t * 360 + index * 30} ${(index * 53) % 320} ${((index * 37) + t * 240) % 240})"/>`), `<g transform="translate(96 ${56 - Math.abs(wave(t)) * 24}) scale(2)">${emojis.party.replace(/<\/?svg[^>]*>/g, '')}</g>`),
  // The drops fall 200 in a loop and wrap at 200, so they end where they began: drop 3 starts at
  // 91 and is at 41 when t is 0.75. The house comes last and hides the drops behind it.
  rain: t => svg(320, 240, '<rect width="320" height="240" fill="#52667d"/>', ...Array.from({ length: 34 }, (_, index) => `<rect x="${(index * 71) % 320}" y="${((index * 97) % 200 + t * 200) % 200}" width="2" height="16" fill="#cfe3f5" opacity=".7"/>`), '<path d="M40 240v-50l120-70 120 70v50z" fill="#2d3a49"/><rect x="140" y="180" width="40" height="34" fill="#ffd98a"/>'),
  // The rise and fall runs a quarter turn ahead of the sideways motion, so the boat moves in a
  // small ellipse instead of along a slanted line. The water is painted over the hull. Its seed is
  // the same for each picture, so the waves keep their form and merely rise and sink by 3.
  sailing: t => svg(320, 240, sky(320, 240, '#ff9a76', '#ffe9c2'), disc(160, 130, 34, '#fff6df'), `<g transform="translate(${110 + wave(t) * 6} ${96 + wave(t, 0.25) * 5}) rotate(${wave(t) * 5} 50 40)"><path d="M6 60h90l-18 24H24z" fill="#20384a"/><path d="M46 0v54H4zM52 10v44h32z" fill="#fff8ec"/></g>`, ridge(320, 240, 176 + wave(t) * 3, 7, '#2f6f8f', 5)),
  // The height alone is scaled up and down, which looks like breathing; the top edge stays at 76
  // and the bottom moves by almost 4. The fixed seed holds the stars still. The letter grows from
  // 20 to 36 as it climbs and has faded out at t = 1, so its return to the start isn't seen as a
  // jump.
  sleep: t => svg(320, 240, '<rect width="320" height="240" fill="#1d2a5c"/>', stars(320, 200, 40, 5), `<g transform="translate(96 76) scale(2 ${2 + wave(t) * 0.06})">${emojis.sleepy.replace(/<\/?svg[^>]*>/g, '')}</g>`, `<text x="${226 + t * 20}" y="${84 - t * 40}" font-size="${20 + t * 16}" fill="#fff" opacity="${1 - t}" font-family="sans-serif">z</text>`),
  // The fox nods once in a loop, between 10 and 38 from the top. At half size it's 200 high, so at
  // the lowest point it still fits into the 240.
  yes: t => svg(320, 240, '<rect width="320" height="240" fill="#c9ecdf"/>', `<g transform="translate(60 ${24 + wave(t) * 14}) scale(.5)">${bare('fox').replace(/<\/?svg[^>]*>/g, '')}</g>`),
}
