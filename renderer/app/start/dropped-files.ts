/**
 * Prevents the browser from opening a file that the user drops outside of a drop zone. The file would replace the app
 * and end a running call. Drop zones call `preventDefault` themselves, before the event reaches the window.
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
