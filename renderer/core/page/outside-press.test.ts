import { fireEvent, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { useClickOutside, useOutsidePointerDown } from './outside-press'

const onOutside = vi.fn()

afterEach(() => {
  onOutside.mockClear()
  document.body.replaceChildren()
})

function createElement(left: number, right: number) {
  const element = document.body.appendChild(document.createElement('div'))
  element.getBoundingClientRect = () => new DOMRect(left, 0, right - left, 10)
  return { current: element }
}

it('reports a press outside of the bounding box of all elements', () => {
  const elements = [createElement(0, 10), { current: null }, createElement(30, 40)]
  renderHook(() => useOutsidePointerDown(elements, onOutside, press => press.ctrlKey))
  const isOutside = (clientX: number, init = {}) => {
    onOutside.mockClear()
    fireEvent.mouseDown(document.body, { clientX, clientY: 10, ...init })
    return onOutside.mock.calls.length > 0
  }
  expect([0, 20, 40, 41].map(x => isOutside(x))).toEqual([false, false, false, true])
  expect(isOutside(41, { ctrlKey: true })).toBe(false)
  fireEvent.mouseDown(window, { clientX: 41 })
  expect(onOutside).not.toHaveBeenCalled()
})

it('reports a press outside of all elements, except in an open popover', () => {
  const inside = createElement(0, 10)
  inside.current.innerHTML = '<button></button>'
  const outside = document.body.appendChild(document.createElement('div'))
  outside.innerHTML = '<p data-scope="popover" data-part="content" data-state="open"><i></i></p>'
  const { rerender } = renderHook(elements => useClickOutside(elements, onOutside), {
    initialProps: [inside] as { current: Element | null }[],
  })
  const countAfterPress = (element: Element | null) => {
    if (element) fireEvent.mouseDown(element)
    return onOutside.mock.calls.length
  }
  expect(countAfterPress(inside.current.firstElementChild)).toBe(0)
  expect(countAfterPress(outside.querySelector('i'))).toBe(0)
  expect(countAfterPress(outside)).toBe(1)
  rerender([inside, { current: null }])
  expect(countAfterPress(outside)).toBe(1)
  rerender([])
  expect(countAfterPress(outside)).toBe(1)
})
