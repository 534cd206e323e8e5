// One for all, so that it isn't swept away while the system's window is open.
const input = Object.assign(document.createElement('input'), { type: 'file' })

/** Opens the system's file chooser. Browsers allow that only right after a press. Nothing follows when none is chosen. */
export function chooseLocalFiles(multiple: boolean, take: (files: File[]) => void): void {
  input.multiple = multiple
  input.value = ''
  input.onchange = () => take([...input.files ?? []])
  input.click()
}
