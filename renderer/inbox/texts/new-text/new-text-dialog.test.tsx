/*
 * Checks that `NewTextDialog` holds back the closing of the page while it is open with a text, and
 * stops doing so once it is closed.
 */
import { QueryClientProvider } from '@tanstack/react-query'
import { render } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { getLegacyApiClient } from '@/core/session/service-client'
import { NewTextDialog } from './new-text-dialog'

it('makes the browser ask before the page closes while the dialog contains a text', () => {
  // Never resolves, so no response changes the dialog during the test.
  vi.spyOn(getLegacyApiClient().getHttpTransport(), 'get').mockReturnValue(new Promise(() => {}))
  // `dispatchEvent` returns false if a listener has called `preventDefault` on a cancelable event.
  const canCloseSilently = () => window.dispatchEvent(new Event('beforeunload', { cancelable: true }))
  const createDialog = (isOpen: boolean) => (
    <QueryClientProvider client={queryClient}>
      <MemoryRouter>
        <NewTextDialog
          pbxId={7}
          isOpen={isOpen}
          number="2025550188"
          draft={{ body: 'Are you coming?' }}
          onClose={vi.fn()}
          onStoreDraft={vi.fn()}
        />
      </MemoryRouter>
    </QueryClientProvider>
  )
  const { rerender } = render(createDialog(true))
  expect(canCloseSilently()).toBe(false)
  // Only `isOpen` changes. The text is still in the closed dialog.
  rerender(createDialog(false))
  expect(canCloseSilently()).toBe(true)
})
