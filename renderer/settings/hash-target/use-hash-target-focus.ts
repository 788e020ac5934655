// A link such as `/settings/profile#desktop-app` leads to one block of a section, which may be rendered later.
import { useEffect } from 'react'
import { useLocation } from 'react-router'
import { focusHashTarget } from './focus-hash-target'

const TIMEOUT_MS = 5000

export function useHashTargetFocus(): void {
  const { hash, pathname, key } = useLocation()
  // biome-ignore lint/correctness/useExhaustiveDependencies: following the link again focuses the block again
  useEffect(() => (hash ? watchHashTarget(hash) : undefined), [hash, pathname, key])
}

/** Scrolls to the block and focuses it, also each time it is mounted again, until the user moves the focus. */
function watchHashTarget(hash: string): () => void {
  const initialFocus = document.activeElement
  let scrolledTarget: Element | undefined
  let focusedTarget: Element | undefined

  const isDone = (): boolean => {
    const target = findHashTarget(hash)
    if (!target || focusedTarget?.isConnected) return false
    if (target !== scrolledTarget) scrollToTop(target)
    scrolledTarget = target
    const current = document.activeElement
    if (current !== document.body && current !== initialFocus && current !== focusedTarget) return true
    if (focusHashTarget(target)) focusedTarget = target
    return false
  }

  if (isDone()) return () => {}
  const observer = new MutationObserver(() => {
    if (isDone()) stop()
  })
  const timer = setTimeout(() => observer.disconnect(), TIMEOUT_MS)
  const stop = () => {
    observer.disconnect()
    clearTimeout(timer)
  }
  observer.observe(document.body, {
    childList: true,
    subtree: true,
    attributeFilter: ['id', 'class', 'style', 'hidden', 'inert'],
  })
  return stop
}

/** Older links contain the ids in camel case. */
function findHashTarget(hash: string): HTMLElement | null {
  const id = decode(hash.replace(/^#/, '')).trim()
  if (!id) return null
  const kebabCase = id.replace(/([a-z0-9])([A-Z])/g, '$1-$2').toLowerCase()
  return document.getElementById(id) ?? document.getElementById(kebabCase)
}

function decode(text: string): string {
  try {
    return decodeURIComponent(text)
  } catch {
    return ''
  }
}

function scrollToTop(target: HTMLElement): void {
  const container = findScrollContainer(target)
  if (!container) {
    target.scrollIntoView({ block: 'start' })
    return
  }
  const distance = target.getBoundingClientRect().top - container.getBoundingClientRect().top
  const padding = Number.parseFloat(getComputedStyle(container).paddingTop) || 0
  container.scrollTop = Math.max(0, container.scrollTop + distance - padding)
}

function findScrollContainer(target: Element): Element | undefined {
  for (let parent = target.parentElement; parent && parent !== document.body; parent = parent.parentElement) {
    const isScrollable = /auto|scroll/.test(getComputedStyle(parent).overflowY)
    if (isScrollable && parent.scrollHeight > parent.clientHeight) return parent
  }
  return undefined
}
