/** Hands the page's root element to `render`, once for each page. */
export function mountApp(render: (element: HTMLElement) => void): void {
  const element = document.getElementById('root')
  if (!element || element.dataset.mounted) return
  element.dataset.mounted = 'true'
  render(element)
}
