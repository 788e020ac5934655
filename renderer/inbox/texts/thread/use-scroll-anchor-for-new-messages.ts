import { type RefObject, useEffect } from 'react'

/**
 * Keeps the visible messages in place while others arrive below them. Other browsers than Safari do this themselves. The
 * scroll position is relative to the end, so messages that are added at the top don't move the visible ones.
 */
export function useScrollAnchorForNewMessages(scroller: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const box = scroller.current
    const content = box?.firstElementChild
    if (!box || !content || CSS.supports('overflow-anchor', 'auto')) return
    let anchor: { item: Element; heightBelow: number } | undefined
    const measureHeightBelow = (item: Element) =>
      content.getBoundingClientRect().bottom - item.getBoundingClientRect().top
    const findAnchor = () => {
      const { top } = box.getBoundingClientRect()
      const item = [...content.querySelectorAll('li')].find(
        message => message.getBoundingClientRect().bottom > top,
      )
      anchor = item && { item, heightBelow: measureHeightBelow(item) }
    }
    const observer = new ResizeObserver(() => {
      // At the end of the thread, the user wants to see new messages.
      const isReadingEarlier = box.scrollTop < 0
      if (isReadingEarlier && anchor?.item.isConnected) {
        box.scrollTop -= measureHeightBelow(anchor.item) - anchor.heightBelow
      }
      findAnchor()
    })
    observer.observe(content)
    box.addEventListener('scroll', findAnchor)
    return () => {
      observer.disconnect()
      box.removeEventListener('scroll', findAnchor)
    }
  }, [scroller])
}
