import { act, renderHook } from '@testing-library/react'
import { MemoryRouter, useLocation, useNavigate } from 'react-router'
import { expect, it } from 'vitest'
import { useDialState } from './use-dial-state'

it('calls the number of the last link that was followed while the phone was not ready', () => {
  const { result } = renderHook(
    () => ({ dialState: useDialState(), navigate: useNavigate(), address: useLocation().search }),
    { wrapper: MemoryRouter },
  )
  const follow = (link: string) => {
    act(() => void result.current.navigate(link))
    const { phoneNumber, numberToCall } = result.current.dialState
    expect(result.current.address).toBe('')
    return [phoneNumber, numberToCall]
  }
  expect(follow('/?number=5551234&autoDial=1')).toEqual(['5551234', '5551234'])
  expect(follow('/?number=5551234')).toEqual(['5551234', '5551234'])
  expect(follow('/?number=5559876&autoDial=1')).toEqual(['5559876', '5559876'])
  expect(follow('/?number=5550000')).toEqual(['5550000', ''])
})
