// Runs in the frame of a network's ad, beside the network's own script. The frame has no origin: neither reaches the client's
// page or its storage. This one tells the page what became of the ad. (src/ads/adFrame.ts opens the frames.)
(() => {
  const { address, ad, globals } = JSON.parse(document.getElementById('ad').textContent)
  const { body } = document
  const report = state => parent.postMessage({ state, height: body.offsetHeight }, '*')

  const slot = document.createElement(ad ? 'ins' : 'div')
  if (ad) {
    slot.className = 'adsbygoogle'
    slot.style.display = 'block'
    Object.assign(slot.dataset, ad)
  }
  body.append(slot)
  Object.assign(window, globals)

  const hasContent = () => slot.dataset.adStatus === 'filled'
    || Boolean(slot.querySelector('img, iframe, canvas, video'))
    || slot.offsetHeight > 50
    || slot.innerText.trim() !== ''

  let checks = 0
  function check() {
    if (hasContent())
      // It tells the height at once, and whenever that changes.
      new ResizeObserver(() => report('filled')).observe(body)
    else if (++checks > 10)
      report('empty')
    else
      setTimeout(check, 500)
  }

  const script = document.createElement('script')
  script.async = true
  script.src = address
  script.onerror = () => report('failed')
  script.onload = () => {
    try {
      if (ad)
        (window.adsbygoogle ??= []).push({})
      report('pushed')
      setTimeout(check, 100)
    }
    catch {
      report('failed')
    }
  }
  // The older script draws where it stands.
  if (ad) {
    script.crossOrigin = 'anonymous'
    document.head.append(script)
  }
  else {
    slot.append(script)
  }
})()
