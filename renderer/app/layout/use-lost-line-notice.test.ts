/*
 * Plays a background tab whose session record another tab has changed, then brings it to the
 * front. The faked `document.hidden` decides whether the hook may show its message, and the
 * default jotai store carries the session from the storage event to the hook.
 */
import { act, fireEvent, renderHook } from '@testing-library/react'
import { getDefaultStore } from 'jotai'
import { expect, it, vi } from 'vitest'
import { appToaster } from '@/core/announcements/toasts'
import { userSessionDataAtom } from '@/core/session/user-session-record'
import { StorageKey } from '@/core/storage/storage-keys'
import { useLostLineNotice } from './use-lost-line-notice'

it('tells the user once they see the tab, although another one has noticed the loss of the line', () => {
  const create = vi.spyOn(appToaster, 'create')
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  renderHook(useLostLineNotice)
  const key = StorageKey.UserSessionData
  const line = { id: 31, uuid: 'e-31', number: '31', name: 'Front Desk', type: 'ExtensionLine' }
  localStorage.setItem(key, JSON.stringify({ pbxId: 7, lostLine: line }))
  act(() => void window.dispatchEvent(new StorageEvent('storage', { key, storageArea: localStorage })))
  expect(create).not.toHaveBeenCalled()

  // The first event removes `lostLine` from the session, which also ends the hook's listener, so
  // the second event must not add a toast.
  hidden.mockReturnValue(false)
  for (let times = 0; times < 2; times++) fireEvent(document, new Event('visibilitychange'))
  expect(create).toHaveBeenCalledOnce()
  expect(create.mock.lastCall?.[0].title).toContain('Front Desk')
  expect(getDefaultStore().get(userSessionDataAtom)).toEqual({ pbxId: 7 })
})
