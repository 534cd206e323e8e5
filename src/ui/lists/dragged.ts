/** What somebody is dragging out of a sortable list, maybe into another one, and the element that stood behind it. */
export const dragged: { item?: unknown, next: Node | null } = { next: null }
