import { act, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { CopyButton } from './copy-button'

const writeText = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('vantri', { clipboard: { writeText } })
})

afterEach(() => {
  vi.useRealTimers()
  vi.resetAllMocks()
  vi.unstubAllGlobals()
})

const click = () => act(async () => void fireEvent.click(screen.getByRole('button')))
const wait = (duration: number) => act(() => vi.advanceTimersByTime(duration))

it('shows that the text was copied until 1.5 seconds after the last click', async () => {
  let number = 203
  const onCopied = vi.fn()
  render(<CopyButton value={() => String(++number)} label="Extension" onCopied={onCopied} />)
  expect(screen.getByRole('button', { name: 'Copy Extension' })).toBeTruthy()
  await click()
  wait(1_000)
  await click()
  wait(1_000)
  expect(screen.getByRole('button', { name: 'Extension copied' })).toBeTruthy()
  expect(writeText.mock.calls).toEqual([['204'], ['205']])
  expect(onCopied).toHaveBeenCalledTimes(2)
  wait(500)
  expect(screen.getByRole('button', { name: 'Copy Extension' })).toBeTruthy()
})

it('does not claim to have copied after an error, and passes the error to its caller', async () => {
  const failure = new Error('refused')
  const onCopyError = vi.fn()
  render(<CopyButton value="204" text="Copy number" onCopyError={onCopyError} />)
  await click()
  expect(screen.getByRole('button').textContent).toBe('Copied')
  writeText.mockImplementation(() => {
    throw failure
  })
  await click()
  expect(screen.getByRole('button').textContent).toBe('Copy number')
  expect(onCopyError).toHaveBeenCalledExactlyOnceWith(failure)
})
