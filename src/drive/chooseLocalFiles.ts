// One for all, so that it isn't swept away while the system's window is open.
const input = Object.assign(document.createElement('input'), { type: 'file' })

/** Opens the system's file chooser. Browsers allow that only right after a press. */
export function chooseLocalFiles(multiple: boolean): Promise<File[]> {
  // Some browsers don't tell that the chooser was closed: then the next one does.
  input.oncancel?.(new Event('cancel'))
  input.multiple = multiple
  input.value = ''
  return new Promise((resolve) => {
    input.onchange = () => resolve([...input.files ?? []])
    input.oncancel = () => resolve([])
    input.click()
  })
}
