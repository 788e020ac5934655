/**
 * Preloads the scripts and styles of the pages after the sign-in, without running them. The build lists them in the
 * page.
 */
export function preloadNextScreens(): void {
  const list = document.getElementById('next-screens')?.textContent
  const urls: string[] = list ? JSON.parse(list) : []
  for (const href of urls) {
    const rel = href.endsWith('.css') ? 'prefetch' : 'modulepreload'
    document.head.append(Object.assign(document.createElement('link'), { rel, crossOrigin: '', href }))
  }
}
