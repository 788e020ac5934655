import { QueryClientProvider } from '@tanstack/react-query'
import { fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import type { ReactElement } from 'react'
import { useState } from 'react'
import { MemoryRouter } from 'react-router'
import { expect, it, vi } from 'vitest'
import { queryClient } from '@/core/cache/query-client'
import * as snippetRecords from '@/core/records/snippets'
import { MessageInput } from './message-input'
import { useSelectedAttachment } from './selected-attachment'

function Input({ onSend, initialText = '' }: { onSend: (text: string) => void; initialText?: string }) {
  const attachment = useSelectedAttachment(useState<File>())
  const [text, setText] = useState(initialText)
  return (
    <MessageInput
      label="Message"
      text={text}
      onChange={setText}
      attachment={attachment}
      onSend={() => onSend(text)}
    />
  )
}

function show(input: ReactElement): HTMLElement {
  render(
    <MemoryRouter>
      <QueryClientProvider client={queryClient}>{input}</QueryClientProvider>
    </MemoryRouter>,
  )
  return screen.getByRole('textbox', { name: 'Message' })
}

it('sends the text on Enter, but not on the Enter that ends a composed syllable', () => {
  const onSend = vi.fn()
  const field = show(<Input initialText="안녕하세" onSend={onSend} />)
  fireEvent.keyDown(field, { key: 'Enter', isComposing: true })
  fireEvent.keyDown(field, { key: 'Enter', keyCode: 229 })
  expect(onSend).not.toHaveBeenCalled()
  fireEvent.keyDown(field, { key: 'Enter' })
  expect(onSend).toHaveBeenCalledOnce()
})

it('sends no text that is empty or only contains spaces', async () => {
  const onSend = vi.fn()
  const field = show(<Input onSend={onSend} />)
  await userEvent.type(field, '{Enter} {Enter}')
  await userEvent.click(screen.getByRole('button', { name: 'Send Text' }))
  expect(onSend).not.toHaveBeenCalled()
})

function mockSnippets(response?: Promise<never>): void {
  const snippets = [
    { id: 1, name: '#recall', body: 'Your last visit was 12 weeks ago.', pbx: null },
    { id: 2, name: '#thanks', body: 'Thank you for your visit.', pbx: null },
  ]
  vi.spyOn(snippetRecords, 'snippetSearchQuery').mockReturnValue({
    queryKey: ['snippets', expect.getState().currentTestName],
    queryFn: () => response ?? snippets,
  } as never)
}

it.each([
  { typed: 'You are in room #12{Enter}{Enter}', sent: 'You are in room #12' },
  { typed: 'Bye #tha{Enter}{Enter}', sent: 'Bye Thank you for your visit.' },
  { typed: 'Bye #12{ArrowDown}{Enter}{Enter}', sent: 'Bye Your last visit was 12 weeks ago.' },
])('sends "$sent" after "$typed"', async ({ typed, sent }) => {
  mockSnippets()
  const onSend = vi.fn()
  const field = show(<Input onSend={onSend} />)
  const [text = '', ...keys] = typed.split(/(?=\{)/)
  await userEvent.type(field, text)
  await screen.findByText('#recall')
  await userEvent.keyboard(keys.join(''))
  expect(onSend).toHaveBeenCalledExactlyOnceWith(sent)
})

it('does not send the text while the Enter key that has inserted a snippet is held down', async () => {
  mockSnippets()
  const onSend = vi.fn()
  const field = show(<Input onSend={onSend} />)
  await userEvent.type(field, 'Bye #tha')
  await screen.findByText('#thanks')
  await userEvent.keyboard('{Enter>3/}')
  expect(field).toHaveProperty('value', 'Bye Thank you for your visit.')
  expect(onSend).not.toHaveBeenCalled()
})

it.each([
  ['have loaded', undefined],
  ['are still loading', new Promise<never>(() => {})],
])(
  'sends a text with a "#" in the middle by one press of Enter if the snippets %s',
  async (_when, response) => {
    mockSnippets(response)
    const onSend = vi.fn()
    const field = show(<Input onSend={onSend} />)
    const text = 'We are at 120 Main Street, Suite #200, second floor'
    await userEvent.type(field, `${text}{Enter}`)
    expect(onSend).toHaveBeenCalledExactlyOnceWith(text)
  },
)
