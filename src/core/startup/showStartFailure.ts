/** Says that the client can't start, without anything that would have to be loaded first. */
export function showStartFailure(error: unknown): void {
  console.error('The client can\'t start:', error)
  const notice = document.createElement('div')
  notice.id = 'err'
  notice.setAttribute('role', 'alert')
  notice.style.cssText = 'padding: 30vh 16px 0; font-family: sans-serif; text-align: center'
  notice.textContent = 'Oops! Pruffo could not be loaded. Please check your connection.'

  const button = document.createElement('button')
  button.textContent = 'Refresh'
  button.style.cssText = 'display: block; margin: 16px auto; padding: 8px 24px'
  button.onclick = () => location.reload()
  notice.append(button)
  document.body.append(notice)
}
