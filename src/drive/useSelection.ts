import { shallowRef } from 'vue'

/** What is chosen of a list. Where only one item can be, choosing it again means that it is the one. */
export function useSelection<T extends { id: string }>(multiple: () => boolean, report: {
  changed: (items: T[]) => void
  chosenAgain: (item: T) => void
}) {
  const selection = shallowRef<T[]>([])
  const isSelected = ({ id }: T) => selection.value.some(item => item.id === id)

  function choose(item: T) {
    if (!multiple() && isSelected(item))
      return report.chosenAgain(item)
    if (!multiple())
      selection.value = [item]
    else if (isSelected(item))
      selection.value = selection.value.filter(({ id }) => id !== item.id)
    else
      selection.value = [...selection.value, item]
    report.changed(selection.value)
  }

  return { isSelected, choose }
}
