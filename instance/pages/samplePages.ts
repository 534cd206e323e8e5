/*
 * Fills the instance with three pages that show what pages can do: a recipe that calculates, a
 * drawing moved by a script, and a random pick. `block` and `expression` build the parts, and the
 * inner `addPage` stores each page with its likes. The people and the note that they refer to must
 * exist before.
 */
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { PageBlock, PageBlockFields, PageBlockType, PageSettings, PageVariable } from '@/core/api/records/page'
import { randomUUID } from 'node:crypto'
import { newId } from '../ids'

/**
 * The cast hides missing fields from the type checker, so a block has to be given all that its
 * type needs.
 */
function block<T extends PageBlockType>(type: T, fields: Partial<PageBlockFields[T]>): PageBlock {
  return { id: randomUUID(), type, ...fields } as unknown as PageBlock
}

/**
 * Gives no name. Variables of a page get theirs by a spread around the outermost expression; those
 * inside `args` need none.
 */
function expression(type: string, fields: Partial<PageVariable>): PageVariable {
  return { id: randomUUID(), type, ...fields }
}

/**
 * The sun's centre lies at 160 - height and its radius is 34. At the start the height is 20, so
 * the centre is at 140 and just the top 14 pixels stand above the water, which begins at 120 and
 * is painted last to cover the rest. Each press adds 10, up to eight presses: 20 + 80 = 100 puts
 * the centre at 60.
 */
const sunrise = `
#canvas = OvPages:get_canvas("sky")
@draw(height) {
  canvas.set_fill_style("#2a3b5f")
  canvas.fill_rect(0 0 300 160)
  canvas.set_fill_style("#f6c177")
  canvas.begin_path()
  canvas.arc(150 (160 - height) 34 0 (2 * Math:PI))
  canvas.fill()
  canvas.set_fill_style("#31748f")
  canvas.fill_rect(0 120 300 40)
}
$clicks <- 0
draw(20)
@rise() {
  clicks <- (clicks + 1)
  draw((20 + (Math:min(clicks 8) * 10)))
}
`

export function addSamples({ db }: World, { personNamed, noteOf, ago, addPicture }: Samples) {
  function addPage(username: string, daysAgo: number, likedBy: string[], settings: Partial<PageSettings> & Pick<PageSettings, 'name' | 'title' | 'content'>) {
    // `ago` takes hours: 40 days are 960 of them.
    const createdAt = ago(daysAgo * 24).toISOString()
    // The settings come after the defaults and before the id, author and dates, so they can
    // replace the former but not the latter.
    const { id } = db.pages.add({
      summary: null,
      font: 'sans-serif',
      script: '',
      variables: [],
      alignCenter: false,
      hideTitleWhenPinned: false,
      isPublic: true,
      eyeCatchingImageId: null,
      ...settings,
      id: newId(),
      userId: personNamed(username).id,
      createdAt,
      updatedAt: createdAt,
    })
    // Added straight to the table, without the check of 'pages/like', so a name must not stand
    // twice in the list.
    likedBy.forEach(name => db.pageLikes.add({ id: newId(), userId: personNamed(name).id, pageId: id }))
  }

  // It has to be in the drive of the page's author, as only files of the author are attached to a
  // page. The cover and the image block share it.
  const loaf = addPicture(personNamed('mira'), 'bread')
  // With the default of 4 people, flour is 4 * 125 = 500, water is 500 * 3 / 4 = 375 and salt is
  // 500 / 50 = 10. The names in braces in the texts must match the names of the variables or
  // inputs.
  addPage('mira', 40, ['noor', 'jonas', 'kofi'], {
    name: 'bread',
    title: 'A loaf for the weekend',
    summary: 'Flour, water, salt and a night of waiting. Say how many you are, and it tells how much you need.',
    font: 'serif',
    eyeCatchingImageId: loaf,
    content: [
      block('text', { text: 'Hello {NAME}! This bread needs **ten minutes of work** and a night of patience.' }),
      block('numberInput', { name: 'people', text: 'How many are you?', default: 4 }),
      block('text', { text: 'You need:\n- {flour} g of flour\n- {water} g of water\n- {salt} g of salt' }),
      block('section', {
        title: 'How it goes',
        children: [
          block('text', { text: 'Stir, cover, sleep. In the morning fold it four times, and let it rest while the oven gets as hot as it can.' }),
          block('image', { fileId: loaf }),
          block('switch', { name: 'crust', text: 'I like a dark crust', default: false }),
          block('if', { var: 'crust', children: [block('text', { text: 'Then leave it in for ten minutes more, without the lid.' })] }),
        ],
      }),
      block('note', { note: noteOf('bread').id, detailed: false }),
    ],
    variables: [
      { ...expression('multiply', { args: [expression('ref', { value: 'people' }), expression('number', { value: 125 })] }), name: 'flour' },
      { ...expression('round', { args: [expression('divide', { args: [expression('multiply', { args: [expression('ref', { value: 'flour' }), expression('number', { value: 3 })] }), expression('number', { value: 4 })] })] }), name: 'water' },
      { ...expression('round', { args: [expression('divide', { args: [expression('ref', { value: 'flour' }), expression('number', { value: 50 })] })] }), name: 'salt' },
    ],
  })

  // Names tie the parts together: the canvas `sky` is the one that the script asks for, the
  // button's `rise` is a function of the script, and the variable takes its value from the
  // script's `clicks`.
  addPage('noor', 12, ['mira', 'theo'], {
    name: 'sunrise',
    title: 'Make the sun rise',
    summary: 'A small picture that a script draws.',
    alignCenter: true,
    script: sunrise,
    content: [
      block('canvas', { name: 'sky', width: 300, height: 160 }),
      block('button', { text: 'Rise!', primary: true, action: 'callLumiScript', fn: 'rise' }),
      block('text', { text: 'Pressed {clicks} times' }),
    ],
    variables: [{ ...expression('lumiScriptVar', { value: 'clicks' }), name: 'clicks' }],
  })

  // The list holds one dish on each line, four in all. The text and the post both refer to the
  // variable `dish` instead of picking for themselves.
  addPage('kofi', 3, [], {
    name: 'dice',
    title: 'What shall I cook today?',
    content: [
      block('text', { text: 'Today: **{dish}**' }),
      block('button', { text: 'Something else', action: 'resetRandom' }),
      block('post', { text: 'Tonight I cook {dish}.' }),
    ],
    variables: [{ ...expression('randomPick', { args: [expression('textList', { value: 'jollof rice\nlentil soup\npancakes\na large salad' })] }), name: 'dish' }],
  })
}
