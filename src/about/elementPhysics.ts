/*
 * Gives the children of an element bodies in a Matter.js world and moves the elements along with
 * them. The start measures the children where the page has laid them out, builds a body for each,
 * and only then takes them out of the layout. From there the runner advances the world, while a
 * separate animation loop copies positions and angles into CSS transforms. Both go on until stop
 * is called, so whoever starts this has to stop it.
 */
import { Bodies, Composite, Engine, Mouse, MouseConstraint, Runner } from 'matter-js'

export interface ElementPhysics {
  stop: () => void
}

const groundThickness = 1024
/** Bodies this far below the container never come back. */
const lostDepth = 1024

/** Lets the children of an element fall onto its lower edge, where people can throw them about. */
export function startElementPhysics(container: HTMLElement): ElementPhysics {
  // The size is fixed in pixels because children with absolute positions no longer hold the
  // container open. The offset sizes include padding and border, hence border-box.
  const { offsetWidth: width, offsetHeight: height } = container
  Object.assign(container.style, { position: 'relative', boxSizing: 'border-box', width: `${width}px`, height: `${height}px` })

  const engine = Engine.create({ constraintIterations: 4, positionIterations: 8, velocityIterations: 8 })
  const runner = Runner.create()
  Runner.run(runner, engine)

  // Matter.js places a body by its centre. In a container 600 high the centre is at 1112, so the
  // upper edge lies at 600.
  const ground = Bodies.rectangle(width / 2, height + groundThickness / 2, width, groundThickness, {
    isStatic: true,
    restitution: 0.1,
    friction: 2,
  })
  Composite.add(engine.world, ground)

  const children = [...container.children] as HTMLElement[]
  // All are measured before the first is taken out of its place.
  const pieces = children.map((element) => {
    const { offsetWidth: width, offsetHeight: height } = element
    // A position given in the data attributes replaces the measured one. Both mean the upper left
    // corner, so half the size is added to get the centre.
    const x = startOf(element.dataset.physicsX, element.offsetLeft) + width / 2
    const y = startOf(element.dataset.physicsY, element.offsetTop) + height / 2
    const body = element.classList.contains('_physics_circle_')
      ? Bodies.circle(x, y, Math.max(width, height) / 2, { restitution: 0.5 })
      : Bodies.rectangle(x, y, width, height, {
          restitution: 0.5,
          chamfer: { radius: Number.parseInt(getComputedStyle(element).borderRadius) || 0 },
        })
    return { element, body, width, height }
  })
  Composite.add(engine.world, pieces.map(({ body }) => body))

  const mouse = Mouse.create(container)
  Composite.add(engine.world, MouseConstraint.create(engine, { mouse, constraint: { stiffness: 0.1, render: { visible: false } } as never }))

  for (const { element } of pieces)
    Object.assign(element.style, { position: 'absolute', top: '0', left: '0', margin: '0' })

  // The way back from centre to corner. CSS turns an element about its middle by default, as the
  // body does.
  let frame = requestAnimationFrame(function draw() {
    for (const { element, body, width, height } of pieces)
      element.style.transform = `translate(${body.position.x - width / 2}px, ${body.position.y - height / 2}px) rotate(${body.angle}rad)`
    frame = requestAnimationFrame(draw)
  })

  // The ground is only as wide as the container, so what is thrown past its sides falls on and on.
  const cleaning = setInterval(() => {
    for (const { body } of pieces) {
      if (body.position.y > height + lostDepth)
        Composite.remove(engine.world, body)
    }
  }, 10_000)

  return {
    // The elements keep their last transforms and the container its fixed size.
    stop() {
      cancelAnimationFrame(frame)
      clearInterval(cleaning)
      Runner.stop(runner)
      Engine.clear(engine)
    },
  }
}

function startOf(given: string | undefined, otherwise: number): number {
  return given === undefined ? otherwise : Math.trunc(Number(given))
}
