import { type RefObject, useLayoutEffect } from 'react'

/**
 * Marks the scrolling element with `data-overflows` while its table is wider than it, and with `data-continues` while
 * columns are hidden beyond its right edge. As attributes, the marks don't render the rows again.
 */
export function useMarkHorizontalOverflow(scroller: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = scroller.current
    const table = element?.querySelector('table')
    if (!element || !table) return
    const updateAttributes = () => {
      // On zoomed pages, a width of up to one pixel is only a rounding error.
      const hiddenWidth = element.scrollWidth - element.clientWidth
      element.toggleAttribute('data-overflows', hiddenWidth > 1)
      element.toggleAttribute('data-continues', hiddenWidth - element.scrollLeft > 1)
    }
    let { scrollLeft } = element
    const handleScroll = () => {
      if (element.scrollLeft === scrollLeft) return
      scrollLeft = element.scrollLeft
      updateAttributes()
    }
    const observer = new ResizeObserver(updateAttributes)
    observer.observe(element)
    observer.observe(table)
    element.addEventListener('scroll', handleScroll, { passive: true })
    return () => {
      observer.disconnect()
      element.removeEventListener('scroll', handleScroll)
    }
  }, [scroller])
}
