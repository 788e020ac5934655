import type { RefCallback } from 'react'

export const headerHeightRefCallback = createBarHeightRef('--header-height')
export const footerHeightRefCallback = createBarHeightRef('--footer-height')

/**
 * Creates a ref for the header or footer of a dialog. It stores the height in a custom property of the dialog's panel,
 * which limits the scrollbar to the space between them.
 */
function createBarHeightRef(property: string): RefCallback<HTMLElement> {
  return bar => {
    const panel = bar?.parentElement
    if (!panel) return
    const observer = new ResizeObserver(() => panel.style.setProperty(property, `${bar.offsetHeight}px`))
    observer.observe(bar, { box: 'border-box' })
    return () => observer.disconnect()
  }
}
