import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { getDefaultStore } from 'jotai'
import { expect, it } from 'vitest'
import { noop } from '@/core/page/noop'
import { hasUnsavedWorkAtom } from '@/core/session/unsaved-work'
import { AudioTrackUploadForm } from './upload-form'

it('counts as unsaved work from the first input until it closes', async () => {
  const hasUnsavedWork = () => getDefaultStore().get(hasUnsavedWorkAtom)
  const { unmount } = render(<AudioTrackUploadForm pbxId={7} onBusyChange={noop} onClose={noop} />)
  expect(hasUnsavedWork()).toBe(false)
  await userEvent.type(screen.getByRole('textbox'), 'Piano')
  expect(hasUnsavedWork()).toBe(true)
  unmount()
  expect(hasUnsavedWork()).toBe(false)
})
