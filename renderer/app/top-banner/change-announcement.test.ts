import { renderHook } from '@testing-library/react'
import { expect, it } from 'vitest'
import { getScreenReaderAnnouncement } from '@/core/announcements/announcer'
import { useStateChangeAnnouncement } from './change-announcement'

it('announces another state, but neither the first one nor another language', () => {
  const initialProps: { state?: string; text: string } = { text: 'Status Unknown' }
  const { rerender } = renderHook(({ state, text }) => useStateChangeAnnouncement(state, text), {
    initialProps,
  })
  rerender({ state: 'off', text: 'Receiving Calls' })
  rerender({ state: 'off', text: 'Recibiendo llamadas' })
  expect(getScreenReaderAnnouncement('polite')).toBeUndefined()
  rerender({ state: 'on', text: 'No molestar' })
  expect(getScreenReaderAnnouncement('polite')?.message).toBe('No molestar')
})
