/** Hands the page's root element to `render`, once for each page. */
export function mountApp(render: (element: HTMLElement) => void): void {
  const element = document.getElementById('root')
  if (!element || element.dataset.mounted) return
  element.dataset.mounted = 'true'
  keepAnimationsQuiet()
  render(element)
}

/**
 * React listens for every event there is. Once anybody listens for the turns of an endless animation, each of them
 * wakes the whole page, which a running call's dots alone would do several times a second, all day.
 */
function keepAnimationsQuiet(): void {
  HTMLElement.prototype.addEventListener = function (type: string, ...rest: Listening): void {
    if (type !== 'animationiteration') EventTarget.prototype.addEventListener.call(this, type, ...rest)
  }
}

type Listening = [EventListenerOrEventListenerObject, (AddEventListenerOptions | boolean)?]
