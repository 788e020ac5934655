import { act, fireEvent, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { appToaster, showErrorToast, showSuccessToast } from '@/core/announcements/toasts'
import { useDebounce, useDebouncedCallback } from './debounce'
import { useMouseDownTarget } from './mouse-down-target'
import { openInNewTab } from './new-tab'
import { getCurrentRouteRoot } from './route-root'
import { throwError } from './throw-error'
import { useBreakpoint, useWindowSize } from './window-size'

afterEach(() => void vi.useRealTimers())

function resize(width: number) {
  window.innerWidth = width
  act(() => void window.dispatchEvent(new Event('resize')))
}

it('returns the window size, and renders again for a breakpoint only when it changes', () => {
  let renderCount = 0
  const breakpoint = renderHook(() => {
    renderCount++
    return useBreakpoint()
  })
  const onResize = vi.fn()
  const size = renderHook(() => useWindowSize(onResize))
  resize(479)
  expect(breakpoint.result.current).toBe('xs')
  resize(768)
  const previousRenderCount = renderCount
  resize(1023)
  expect([breakpoint.result.current, renderCount]).toEqual(['md', previousRenderCount])
  expect(size.result.current.width).toBe(1023)
  expect(onResize).toHaveBeenLastCalledWith(size.result.current)
})

it('returns the mouse event until the button is released, even if a handler stops it', () => {
  const { result } = renderHook(() => useMouseDownTarget())
  const button = document.body.appendChild(document.createElement('button'))
  button.addEventListener('mousedown', event => event.stopPropagation())
  fireEvent.mouseDown(button)
  expect(result.current?.target).toBe(button)
  fireEvent.mouseUp(button)
  expect(result.current).toBeUndefined()
  button.remove()
})

it('calls the latest callback once after several calls, with the last arguments', () => {
  vi.useFakeTimers()
  const calls: string[] = []
  const { result, rerender, unmount } = renderHook(
    name => useDebouncedCallback((text: string) => void calls.push(name + text), 300),
    { initialProps: 'old ' },
  )
  result.current('a')
  vi.advanceTimersByTime(299)
  result.current('b')
  rerender('new ')
  vi.advanceTimersByTime(300)
  expect(calls).toEqual(['new b'])
  result.current('c')
  unmount()
  vi.runAllTimers()
  expect(calls).toHaveLength(1)
})

it('calls back after the values have stopped changing, unless it was canceled', () => {
  vi.useFakeTimers()
  const callback = vi.fn()
  const { result, rerender, unmount } = renderHook(value => useDebounce(callback, 300, [value]), {
    initialProps: 0,
  })
  const [isReady, cancel] = result.current
  for (const value of [1, 2, 3]) {
    vi.advanceTimersByTime(100)
    rerender(value)
  }
  vi.advanceTimersByTime(299)
  expect([callback.mock.calls.length, isReady()]).toEqual([0, false])
  vi.advanceTimersByTime(1)
  expect([callback.mock.calls.length, isReady()]).toEqual([1, true])
  rerender(4)
  cancel()
  expect(isReady()).toBeUndefined()
  rerender(5)
  unmount()
  vi.runAllTimers()
  expect(callback).toHaveBeenCalledOnce()
})

it('opens an external page without access to the app', () => {
  const opened = { opener: window }
  const open = vi.spyOn(window, 'open').mockReturnValue(Object.assign(Object.create(window), opened))
  openInNewTab('')
  openInNewTab('https://help.vantri.example')
  expect(open.mock.calls).toEqual([['https://help.vantri.example', '_blank', 'noopener,noreferrer']])
  expect(open.mock.results[0]?.value.opener).toBeNull()
  open.mockRestore()
})

it.each([
  ['/', '/'],
  ['/faxes/55?page=2', '/faxes'],
])('returns the first path segment of %s', (path, root) => {
  history.replaceState(null, '', path)
  expect(getCurrentRouteRoot()).toBe(root)
  history.replaceState(null, '', '/')
})

it('throws in an expression, with a cause for the error page', () => {
  const findCall = (id?: string) => id ?? throwError('Call ID is required', { cause: { status: 404 } })
  expect(findCall('55')).toBe('55')
  expect(findCall).toThrow(expect.objectContaining({ cause: { status: 404 } }))
})

it('shows success and error toasts', () => {
  showSuccessToast({ message: 'Fax deleted' })
  showErrorToast({ message: 'Fax not deleted' })
  const shown = appToaster.getVisibleToasts().map(({ type, title }) => `${type}: ${title}`)
  expect(shown.sort()).toEqual(['error: Fax not deleted', 'success: Fax deleted'])
})
