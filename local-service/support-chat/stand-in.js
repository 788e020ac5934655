// Replaces the support chat: a button in the corner that shows the data which the support team would receive.
;(() => {
  const chat = document.createElement('details')
  chat.id = 'embedded-messaging'
  chat.style.cssText =
    'position: fixed; right: 16px; bottom: 16px; z-index: 30; max-width: 320px; padding: 8px 12px; ' +
    'border-radius: 8px; background: #111827; color: #fff; font: 13px/1.5 system-ui, sans-serif; overflow-wrap: anywhere'
  const button = document.createElement('summary')
  button.textContent = 'Support chat'
  button.style.cursor = 'pointer'
  const list = document.createElement('ul')
  chat.append(button, list)

  window.embeddedservice_bootstrap = {
    settings: {},
    init() {
      document.body.append(chat)
      setTimeout(() => window.dispatchEvent(new Event('onEmbeddedMessagingReady')))
    },
    prechatAPI: {
      setHiddenPrechatFields(fields) {
        const lines = Object.entries(fields).map(([name, value]) => {
          const line = document.createElement('li')
          line.textContent = `${name}: ${value}`
          return line
        })
        list.replaceChildren(...lines)
      },
    },
  }
})()
