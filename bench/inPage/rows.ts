/*
 * Mounts 500 rows in a Vue app, once plain and once with three of the client's directives, to tell
 * what those cost. Both components draw through `drawRow`, so the directives are the only
 * difference between them. `mountRows` goes onto the global object to be called in the page, and
 * gives 15 pairs of times as they are, without a median.
 */
import { createApp, defineComponent, h, withDirectives } from 'vue'
import { vAdaptiveBorder } from '../../src/core/input/directives/adaptiveBorder'
import { vPanel } from '../../src/core/input/directives/panel'
import { vSize } from '../../src/core/input/directives/size'

const count = 500
const steps = { max: [500, 450, 350, 300], min: [800] }

function drawRow(index: number) {
  return h('article', { style: 'border: 1px solid; padding: 8px' }, [
    h('header', [h('b', `Person ${index}`), h('time', 'yesterday')]),
    h('p', `A few words about the otter number ${index}, long enough to need a second line in a narrow column of the page.`),
    h('footer', ['Reply', 'Renote', 'React'].map(text => h('button', text))),
  ])
}

const PlainRow = defineComponent({ props: ['index'], setup: ({ index }) => () => drawRow(index) })
const ClientRow = defineComponent({
  props: ['index'],
  setup: ({ index }) => () => withDirectives(drawRow(index), [[vSize, steps], [vPanel], [vAdaptiveBorder]]),
})

/** From the mounting to the end of the frame that it falls into, within which sizes are told. */
function timeOf(row: typeof PlainRow): Promise<number> {
  const place = document.createElement('main')
  document.body.append(place)
  const app = createApp(() => Array.from({ length: count }, (_, index) => h(row, { index })))
  return new Promise(resolve => requestAnimationFrame(() => {
    const start = performance.now()
    app.mount(place)
    // The message arrives as a task of its own, after the frame callback has ended, and without
    // the minimum delay that timers can have.
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => {
      resolve(performance.now() - start)
      // The rows come down after the time is taken. Whoever awaits it goes on only when this
      // handler has ended, so the next run finds them gone.
      app.unmount()
      place.remove()
    }
    port2.postMessage(null)
  }))
}

Object.assign(globalThis, {
  async mountRows() {
    document.documentElement.style.cssText = '--panel: rgb(255, 255, 255); --bg: rgb(245, 245, 245); --divider: rgb(220, 220, 220)'
    const times = []
    for (let run = 0; run < 15; run++)
      times.push({ client: await timeOf(ClientRow), yardstick: await timeOf(PlainRow) })
    return times
  },
})
