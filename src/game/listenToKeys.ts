import { isTyping } from '@/core/input/hotkeys'
import { hasLayers } from '@/core/router/layers'

type Operation = 'moveLeft' | 'moveRight' | 'softDrop' | 'rotate' | 'hardDrop' | 'holdPiece'

const operations: Record<string, Operation | undefined> = {
  'ArrowLeft': 'moveLeft',
  'ArrowRight': 'moveRight',
  'ArrowDown': 'softDrop',
  'ArrowUp': 'rotate',
  ' ': 'rotate',
  'Enter': 'hardDrop',
  'c': 'holdPiece',
  'C': 'holdPiece',
  'Shift': 'holdPiece',
}

/** Gives the game its keys while it is played, and to nobody else's harm: those of dialogs, menus and text fields stay theirs. */
export function listenToKeys(game: Record<Operation, () => void>, isPlayed: () => boolean): () => void {
  function onKeydown(event: KeyboardEvent) {
    const operation = Object.hasOwn(operations, event.key) ? operations[event.key] : undefined
    if (!operation || !isPlayed() || event.ctrlKey || event.altKey || event.metaKey || isTyping() || hasLayers())
      return
    event.preventDefault()
    game[operation]()
  }
  window.addEventListener('keydown', onKeydown)
  return () => window.removeEventListener('keydown', onKeydown)
}
