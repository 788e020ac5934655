/**
 * Keeps the browser from opening a file that the user drops beside a drop zone. It would take the place of the app and
 * end its call. Drop zones prevent the default themselves, before the event reaches the window.
 */
export function ignoreDroppedFiles(): void {
  for (const type of ['dragover', 'drop'] as const) {
    window.addEventListener(type, event => {
      if (event.defaultPrevented || !event.dataTransfer?.types.includes('Files')) return
      event.preventDefault()
      event.dataTransfer.dropEffect = 'none'
    })
  }
}
