/** Calls `render` with the root element of the page, but only once per page load. */
export function mountApp(render: (element: HTMLElement) => void): void {
  const element = document.getElementById('root')
  if (!element || element.dataset.mounted) return
  element.dataset.mounted = 'true'
  ignoreAnimationIterations()
  render(element)
}

/**
 * React adds listeners for all events. With a listener for `animationiteration`, each iteration of an endless animation
 * runs code in the page. During a call, the animated dots alone would do so several times a second.
 */
function ignoreAnimationIterations(): void {
  HTMLElement.prototype.addEventListener = function (type: string, ...rest: ListenerArguments): void {
    if (type !== 'animationiteration') EventTarget.prototype.addEventListener.call(this, type, ...rest)
  }
}

type ListenerArguments = [EventListenerOrEventListenerObject, (AddEventListenerOptions | boolean)?]
