import { act, renderHook } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import { mockShell } from '@/core/desktop/mock-shell'
import { useCallAnnouncementListener } from './use-call-announcement-listener'

afterEach(() => void vi.unstubAllGlobals())

it('announces recent messages of the main window, but not old ones', () => {
  const shell = mockShell()
  const { result } = renderHook(useCallAnnouncementListener)
  const sendAnnouncement = (id: string, message: string, age: number) => {
    act(() => shell.sendToPage('CallAnnouncement', { id, message, sentAt: Date.now() - age }))
    return getScreenReaderAnnouncement('assertive')?.message
  }
  expect(sendAnnouncement('1', 'Long past', 6000)).toBeUndefined()
  expect(sendAnnouncement('2', 'Couldn’t put the call on hold', 100)).toBe('Couldn’t put the call on hold')
  expect(result.current).toBe('Couldn’t put the call on hold')
  act(() => shell.sendToPage('CallAnnouncement', null))
  expect(result.current).toBeUndefined()
})
