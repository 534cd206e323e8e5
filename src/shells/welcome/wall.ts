import { deviceKind } from '@/core/input/deviceKind'

/** How many cards fill the wall, with what stands outside the window while it moves. */
export function cardCount(width: number, height: number, isLight: boolean): number {
  if (isLight) {
    const columns = Math.floor(width / 190)
    const rows = Math.floor(height * 1.5 / 130)
    return Math.min(Math.max(columns * rows, 30), 80)
  }
  const columns = Math.floor(width * 1.3 / 235)
  const rows = Math.floor(height * 3 / 185)
  return Math.max(Math.ceil(columns * rows * 1.2), 250)
}

/** Whether to spare the device. Some browsers tell its memory; of the others, small ones are taken to be weak. */
export function isLightDevice(): boolean {
  const { deviceMemory } = navigator as { deviceMemory?: number }
  if (deviceMemory !== undefined && 'memory' in performance)
    return deviceMemory <= 4
  return deviceKind === 'smartphone' || window.innerWidth <= 600
}
