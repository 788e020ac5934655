import { QueryClientProvider } from '@tanstack/react-query'
import { fireEvent, render, screen } from '@testing-library/react'
import { MemoryRouter } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import { noop } from '@/core/page/noop'
import { useAttachment } from './attachment'
import { MessageInput } from './message-input'

function Input({ onSend }: { onSend: () => void }) {
  const attachment = useAttachment()
  return (
    <MessageInput label="Message" text="안녕하세" onChange={noop} attachment={attachment} onSend={onSend} />
  )
}

it('sends the text on Enter, but not on the Enter that ends a composed syllable', () => {
  const onSend = vi.fn()
  render(
    <MemoryRouter>
      <QueryClientProvider client={queryClient}>
        <Input onSend={onSend} />
      </QueryClientProvider>
    </MemoryRouter>,
  )
  const field = screen.getByRole('textbox', { name: 'Message' })
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true })
  expect(onSend).not.toHaveBeenCalled()
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(onSend).toHaveBeenCalledOnce()
})
