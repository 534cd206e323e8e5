/*
 * Holds the made-up notes as plain data, in a shape that is shorter to write than a stored note:
 * ages instead of dates, keys instead of ids, and numbers instead of lists of voters and reacting
 * people. The list runs from the oldest entry to the newest. An entry that answers, quotes or
 * echoes another stands below it, so whoever reads from the top has met each key before it is
 * used. Keep that order when adding entries.
 */
import type { NoteVisibility } from '@/core/api/vocabularies'

/**
 * An entry in the list has at most one of `reply`, `quote` and `echo`. Only `by` and `hoursAgo`
 * are required, because an echo has nothing else to say.
 */
export interface SampleNote {
  /**
   * The short name of the writer. The same names are used in `to`, and after an @ in the texts.
   */
  by: string
  /** what other notes call this one */
  key?: string
  /**
   * An age rather than a date, so the notes don't grow stale with the calendar. Fractions are
   * fine: 0.3 is 18 minutes and 1.4 is an hour and 24 minutes. Two entries may share an age, as
   * the two answers at 75 do, and then their place in the list is all that orders them.
   */
  hoursAgo: number
  /**
   * Left out in echoes only. With a text, an entry that points to another note would be a quote by
   * the rule of isPureRenote. Line breaks are written as \n, and backslashes meant for formulas
   * have to be doubled.
   */
  text?: string
  /**
   * The line shown as a warning, apart from the text. The entries that use it have a text as well,
   * since a warning alone doesn't count as content in createNote.
   */
  cw?: string
  /**
   * Names of pictures, not file ids or addresses. The same name may appear in several entries, as
   * 'balloons' and 'coffee' do, and one entry may list several.
   */
  pictures?: string[]
  /**
   * One flag for the whole entry, so with two pictures it can't single out one of them.
   */
  sensitive?: boolean
  /**
   * The `key` of the answered entry. Answers can be chained: 'violet' answers 'dawn' and is itself
   * answered, which makes a conversation three notes deep.
   */
  reply?: string
  /**
   * Also a `key`, for an entry that adds its own text to the note it points to.
   */
  quote?: string
  /**
   * Also a `key`, but for passing a note on unchanged. Such an entry must stay without text,
   * pictures and poll, or it would no longer match what isPureRenote takes for an echo.
   */
  echo?: string
  /**
   * Left out in most entries. 'home', 'followers' and 'specified' are each used once, so that
   * there is an example of every narrower circle.
   */
  visibility?: NoteVisibility
  /**
   * Goes with the visibility 'specified', where canSee lets in nobody but the author and the
   * people listed.
   */
  to?: string[]
  /**
   * `votes` runs parallel to `choices`: in [2, 1, 2, 4] the last choice has four votes. Adding or
   * moving a choice means doing the same to its number. Where one answer is allowed, the numbers
   * add up to different people, here 2 + 1 + 2 + 4 = 9. With `multiple` one person may count in
   * several, so [2, 4, 3] needs only four.
   */
  poll?: { choices: string[], multiple?: boolean, endsInHours?: number, votes: number[] }
  reactions?: Record<string, number>
  /**
   * Plain text, like the field of the same name in StoredNote, where null stands for a missing
   * one.
   */
  pruffoFor?: string
  /**
   * The same two values as in StoredNote, so a value added only here wouldn't fit the stored
   * field.
   */
  recommendedAs?: 'featured' | 'exploration'
}

/** They show what markup, polls, pictures and reactions can do, and read like a calm week on a small instance. */
export const notes: SampleNote[] = [
  {
    by: 'mira',
    key: 'welcome',
    hoursAgo: 190,
    text: '**Welcome!** :party:\n\nThis is a small instance on your own computer. Everybody here is made up, nothing leaves the machine, and you can\'t break anything that `npm start -- --fresh` doesn\'t mend.\n\nWrite something, react with :love_it:, follow somebody. We don\'t bite. (Theo bakes.)',
    reactions: { ':party:': 5, '❤️': 3, '👋': 2 },
  },
  { by: 'theo', reply: 'welcome', hoursAgo: 189, text: 'I do bake. There will be bread on Sunday. :yes:', reactions: { '🍞': 4 } },
  { by: 'kofi', hoursAgo: 180, key: 'euler', text: 'My favourite line to write on a board, because nobody believes it at first:\n\\[ e^{i\\pi} + 1 = 0 \\]\nFive numbers that never asked to meet, and \\(i\\) brought them together. #maths', reactions: { '🤯': 4, ':thinking_hard:': 2, '👏': 1 } },
  { by: 'weatherbot', hoursAgo: 171, text: '06:00 · 4 °C · fog on the river, clearing by ten. 🌫️', reactions: { '🌫️': 1 } },
  { by: 'noor', key: 'dawn', hoursAgo: 168, text: 'Got up at five for this. Would do it again, but not tomorrow.\n\n#photography #mountains', pictures: ['dawn'], reactions: { '😍': 6, ':love_it:': 3, '🏔️': 1 }, pruffoFor: 'Pruffo for Web' },
  { by: 'ida', reply: 'dawn', hoursAgo: 167, text: 'The third ridge! I want to paint that violet.', key: 'violet', reactions: { '💜': 2 } },
  { by: 'noor', reply: 'violet', hoursAgo: 166.5, text: '@ida please do, I\'ll trade you a print for it', reactions: { ':yes:': 1, ':meow:': 1 } },
  { by: 'suki', hoursAgo: 150, text: '今夜のセットリスト、まだ決まってない :sleepy:\nSet list for tonight still isn\'t decided. Send help, or requests. #music', reactions: { '🎸': 3, '🎶': 2 } },
  {
    by: 'theo',
    key: 'breadpoll',
    hoursAgo: 146,
    text: 'Serious question for Sunday:',
    poll: { choices: ['Sourdough', 'Rye with seeds', 'Something with cheese', 'All of it :hug:'], endsInHours: 30, votes: [2, 1, 2, 4] },
    reactions: { '🧀': 2 },
  },
  { by: 'wren', hoursAgo: 140, text: 'Wind from the west, tide with us, and a seal that followed the boat for an hour. Good day. :feather:', pictures: ['sea'], reactions: { '⛵': 3, ':wow@far.example:': 2 } },
  { by: 'ida', key: 'buttons', hoursAgo: 132, text: 'Hot take: a button should look like something you can press.\n\n> But flat is modern!\n\nSo is a closed door. #design', reactions: { '💯': 5, '👏': 2, ':no:': 1 } },
  { by: 'kofi', hoursAgo: 131, quote: 'buttons', text: 'I will put this on the wall of the teachers\' room, next to the photocopier with the invisible "start". #design', reactions: { '😂': 4 } },
  { by: 'mira', hoursAgo: 125, text: 'The script that waters the plants, since three people asked:\n\n```js\nconst thirsty = plants.filter(plant => plant.soil < 0.3)\n\nfor (const plant of thirsty)\n  await pump.run(plant.bed, { seconds: 8 })\n```\n\nIt knows `plant.soil` from a probe that cost less than the soil. #gardening', reactions: { '🌱': 4, ':ship_it:': 2 } },
  { by: 'olu', hoursAgo: 120, text: 'Bowline, clove hitch, sheet bend. Three knots and you can hold a harbour together.', reactions: { '🪢': 1, '👍': 3 } },
  { by: 'noor', hoursAgo: 110, text: 'Four from last week\'s walk.', pictures: ['forest', 'balloons', 'lighthouse', 'dunes'], reactions: { '😍': 4, '🎈': 2 } },
  { by: 'suki', hoursAgo: 101, key: 'gig', text: '$[tada WE PLAYED] $[rainbow and people danced]\n\nThank you all. My ears are ringing in C.', reactions: { ':party:': 4, '🎉': 3, '🎸': 1 } },
  { by: 'ida', hoursAgo: 100, echo: 'gig' },
  { by: 'weatherbot', hoursAgo: 98, text: '12:00 · 9 °C · sun, and no excuse to stay inside. ☀️' },
  { by: 'mira', hoursAgo: 90, cw: 'Spoilers for the otter documentary', text: 'The little one **makes it**. I had to pause twice. :otter::otter::otter:', reactions: { '😭': 3, ':otter:': 4 } },
  { by: 'theo', key: 'bread', hoursAgo: 76, text: 'The people have voted, and the people are hungry. First loaf is out. #bread', pictures: ['bread'], reactions: { '🍞': 6, '🤤': 2, ':love_it:': 1 } },
  { by: 'jonas', hoursAgo: 75, reply: 'bread', text: 'Save me a slice?', visibility: 'home' },
  { by: 'mira', hoursAgo: 75, reply: 'bread', text: 'I can smell it from here and I live across the river. #bread', reactions: { '😂': 2 } },
  { by: 'kofi', hoursAgo: 70, text: 'A pupil asked today whether zero is "more nothing" than minus one. I have been thinking about it since eleven o\'clock.\n\nIf you order the numbers by how much is *there*, zero wins. If you order them by how much is *missing*, it isn\'t even in the race. Both of these are good answers, and the whole class was suddenly arguing about debt, temperature, and whether a hole is a thing.\n\nThis is the part of the work that no timetable has a box for. #maths #teaching', reactions: { '🤔': 3, '❤️': 4 } },
  { by: 'ida', hoursAgo: 64, text: 'New desk plant. Its name is Kevin and it judges my layouts. #gardening', pictures: ['plant'], reactions: { '🪴': 5, ':meow:': 2 } },
  { by: 'wren', hoursAgo: 60, text: 'If you like slow reading: a long piece on how lighthouse keepers counted their days.\nhttps://example.com/lighthouses', reactions: { '📖': 2 } },
  { by: 'suki', hoursAgo: 52, text: 'Which one should I learn next?', poll: { choices: ['Cello', 'Theremin', 'Spoons'], multiple: true, endsInHours: 70, votes: [2, 4, 3] }, reactions: { '🥄': 3 } },
  { by: 'noor', hoursAgo: 49, text: 'The moon came out just as I was packing up. #photography', pictures: ['night'], reactions: { '🌙': 4, '😍': 2, ':love_it:': 2 } },
  { by: 'theo', hoursAgo: 47, text: 'Reminder from your moderator: you can mute words under Settings. Mine are "Monday" and "cilantro".', reactions: { '😂': 5, '🌿': 1 } },
  { by: 'mira', hoursAgo: 44, text: 'Followers only: the server had a hiccup at noon because I vacuumed the shelf. It\'s fine. The shelf is clean.', visibility: 'followers', reactions: { '🧹': 2 } },
  { by: 'ida', hoursAgo: 40, key: 'tiny', text: '<small>psst</small> $[x2 BIG news] <small>psst</small>\n<center>$[sparkle the new icons are done]</center>', reactions: { '✨': 4, ':yes:': 2 } },
  { by: 'noor', hoursAgo: 39, echo: 'tiny' },
  { by: 'kofi', hoursAgo: 30, text: 'Things that are the same upside down: 0, 8, S, and my sense of direction. #maths $[flip.v Also this.]', reactions: { '🙃': 4 } },
  { by: 'wren', hoursAgo: 28, text: 'نسيم البحر هذا الصباح. Sea breeze this morning, in the words of the harbour master.', reactions: { '🌊': 2 } },
  { by: 'weatherbot', hoursAgo: 24, text: '06:00 · 7 °C · light rain. The otters don\'t mind. 🌧️', reactions: { ':otter:': 2 } },
  { by: 'suki', hoursAgo: 20, text: 'Late train, empty carriage, whole city lit up like a mixing desk. #music #photography', pictures: ['city'], reactions: { '🌃': 3, '😍': 3 } },
  { by: 'theo', hoursAgo: 16, cw: 'Food, very close up', text: 'You were warned.', pictures: ['coffee', 'bread'], sensitive: true, reactions: { '☕': 2 } },
  { by: 'noor', hoursAgo: 12, key: 'prints', text: '@mira do you still want the big print of the ridge? It is ready, and it doesn\'t fit on the bike.', reactions: { '🚲': 2 } },
  { by: 'ida', hoursAgo: 9, text: 'Colour of the day: the inside of a shell. #design', recommendedAs: 'featured', pictures: ['waves'], reactions: { '🐚': 3, '💜': 2 } },
  { by: 'noor', hoursAgo: 7, visibility: 'specified', to: ['mira'], text: '@mira surprise for Theo\'s birthday on Friday, don\'t tell him! :party:' },
  { by: 'kofi', hoursAgo: 5, text: 'Coffee with a heart in it. The barista doesn\'t know I teach geometry and will now think about this curve all day.', recommendedAs: 'exploration', pictures: ['coffee'], reactions: { '☕': 4, '❤️': 2, ':coffee_time:': 3 } },
  { by: 'olu', hoursAgo: 3.5, text: 'Harbour is calm. Tea is hot. That\'s the report. #tea', reactions: { '🍵': 2 } },
  { by: 'mira', hoursAgo: 2, key: 'tuesday', text: 'Small things that worked today: the door, the printer, *me*.\n\n#gardening update: the tomatoes have opinions.', reactions: { '🍅': 3, '👏': 2 } },
  { by: 'theo', hoursAgo: 1.4, reply: 'tuesday', text: 'The printer?! Mark the day. #gardening can wait.', reactions: { '😂': 1 } },
  { by: 'suki', hoursAgo: 0.8, text: 'Practising quietly. The neighbour knocked, and asked for the *second* verse again. 🥹', reactions: { '🎶': 2, ':hug:': 2 } },
  { by: 'noor', hoursAgo: 0.5, text: 'Three balloons over the river. Four, if you look twice. #photography', pictures: ['balloons'], reactions: { '🎈': 5, '😍': 2, ':love_it:': 1 } },
  { by: 'weatherbot', hoursAgo: 0.3, text: 'Now · 11 °C · clear sky over the river. Look up. ✨', reactions: { '✨': 2 } },
]
