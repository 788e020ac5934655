/*
 * Checks that selecting another line during a softphone call leaves the running phone alone, and
 * that the switch happens as soon as the call is gone. The phone itself is replaced by mocks that
 * record its starts and stops.
 */
import { act, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { setCurrentUserExtension } from '@/core/session/current-extension'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { removeCall, upsertCall } from '../calls/call-list'
import { startPhone } from './phone'
import { useSipHandler } from './use-sip-handler'

const stopPhone = vi.fn()
vi.mock(import('./phone'), () => ({ startPhone: vi.fn(() => stopPhone) }))
// Only the hook that requests the lines is replaced, and the rest of the module stays real.
vi.mock(import('./use-phone-endpoint'), async load => ({ ...(await load()), useAllPbxLines: () => [] }))

const line = (id: number) => ({ id, uuid: `${id}`, number: `${id}`, name: '', type: 'ExtensionLine' })

it('keeps the line until the call has ended', () => {
  getDefaultStore().set(userSessionDataAtom, { pbxId: 7 })
  setCurrentUserExtension(7, line(1003))
  renderHook(() => useSipHandler('audio'))
  act(() => upsertCall(Object.assign(Object.create(null), { callUuid: 'c-1', callSource: 'softphone' })))
  act(() => setCurrentUserExtension(7, line(1004)))
  expect(stopPhone).not.toHaveBeenCalled()
  act(() => removeCall('c-1'))
  expect(stopPhone).toHaveBeenCalledOnce()
  expect(vi.mocked(startPhone).mock.calls.map(([{ extensionId }]) => extensionId)).toEqual([1003, 1004])
})
