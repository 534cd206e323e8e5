import type { VNode } from 'vue'

const observer = new IntersectionObserver((entries) => {
  for (const { target, isIntersecting } of entries)
    target.toggleAttribute('data-unseen', !isIntersecting)
})

const watch = ({ el }: VNode): void => observer.observe(el as Element)

/** For a text with functions that move: they stand still while nobody can see it. One observer serves all texts. */
export const moveWhileSeen = { onVnodeMounted: watch, onVnodeUpdated: watch }
