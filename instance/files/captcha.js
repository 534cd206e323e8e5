// Stands in for a captcha service: a box to tick, and a token that the instance accepts.
(() => {
  const boxes = []
  const service = {
    render(element, options) {
      const label = document.createElement('label')
      const box = Object.assign(document.createElement('input'), { type: 'checkbox' })
      label.append(box, ' I am human')
      label.style.cssText = 'display: inline-flex; gap: 8px; align-items: center; padding: 14px 18px; border: 1px solid #8888; border-radius: 4px'
      box.addEventListener('change', () => box.checked ? options.callback('solved-here') : options['expired-callback']())
      element.append(label)
      boxes.push(box)
      return boxes.length - 1
    },
    reset(id) {
      boxes.forEach((box, index) => box.checked = box.checked && id !== undefined && id !== index)
    },
  }
  window[document.currentScript.src.includes('/recaptcha/') ? 'grecaptcha' : 'hcaptcha'] = service
})()
