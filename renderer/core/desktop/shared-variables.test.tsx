import { act, render, renderHook, screen } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { mockShell } from './mock-shell'
import { useSharedVariable } from './shared-variables'

afterEach(() => void vi.unstubAllGlobals())

it('returns the initial value until the shell sends its own, even if that is false or null', async () => {
  mockShell({ variables: { SipConnected: false, ActiveCallUuid: null } })
  const { result } = renderHook(() => [
    useSharedVariable('SipConnected', true)[0],
    useSharedVariable('ActiveCallUuid', 'a')[0],
  ])
  expect(result.current).toEqual([true, 'a'])
  await vi.waitFor(() => expect(result.current).toEqual([false, null]))
})

function Queue({ onRender = () => {} }) {
  const [queue, setQueue] = useSharedVariable('MessageQueue', [])
  onRender()
  return (
    <button type="button" onClick={() => setQueue(texts => texts.slice(1))}>
      {queue.map(text => text._id).join(' ')}
    </button>
  )
}

it('subscribes to a variable once per page, and unsubscribes with the last component', async () => {
  const shell = mockShell({ variables: { MessageQueue: [{ _id: '1' }, { _id: '2' }] } })
  const view = render([<Queue key="a" />, <Queue key="b" />])
  const buttons = await screen.findAllByRole('button', { name: '1 2' })
  expect(buttons).toHaveLength(2)
  act(() => buttons[0]?.click())
  expect(screen.getAllByRole('button', { name: '2' })).toHaveLength(2)

  view.rerender([<Queue key="a" />])
  expect(shell.getSubscribedNames()).toEqual(['MessageQueue'])
  view.rerender([])
  expect(shell.getSubscribedNames()).toEqual([])
})

it('ignores a response that is older than a change or arrives after unmounting', async () => {
  let respond = (_value: unknown) => {}
  const shell = mockShell()
  vi.spyOn(Object(window.vantri).sharedVariables, 'getValue').mockImplementation(
    () => new Promise(resolve => (respond = resolve)),
  )
  const { result, unmount } = renderHook(() => useSharedVariable('SipConnected', false)[0])
  act(() => shell.sendToPage('SipConnected', true))
  await act(async () => respond(false))
  expect(result.current).toBe(true)
  unmount()
  const next = renderHook(() => useSharedVariable('SipConnected', false)[0])
  expect(next.result.current).toBe(false)
})

it('keeps the initial value in a browser', () => {
  const onRender = vi.fn()
  render(<Queue onRender={onRender} />)
  act(() => screen.getByRole('button').click())
  expect(onRender).toHaveBeenCalledTimes(1)
})
