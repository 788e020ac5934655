import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { copyToClipboard } from './copy-to-clipboard'

const selected: string[] = []

beforeEach(() => {
  selected.length = 0
  document.execCommand = vi.fn(() => {
    const area = document.activeElement
    if (area instanceof HTMLTextAreaElement)
      selected.push(area.value.slice(area.selectionStart, area.selectionEnd))
    return true
  })
})

afterEach(() => {
  vi.unstubAllGlobals()
})

function mockClipboard(writeText: (text: string) => Promise<void>) {
  vi.stubGlobal('navigator', { clipboard: { writeText } })
}

it('copies through the desktop shell if there is one, and rejects if the shell fails', async () => {
  const writeText = vi.fn()
  vi.stubGlobal('vantri', { clipboard: { writeText } })
  mockClipboard(vi.fn(() => Promise.reject(new Error('not asked'))))
  await copyToClipboard('204')
  expect(writeText).toHaveBeenCalledWith('204')
  writeText.mockImplementation(() => {
    throw new Error('no shell')
  })
  await expect(copyToClipboard('204')).rejects.toThrow('no shell')
  expect(selected).toEqual([])
})

it.each([
  ['denies access', () => mockClipboard(() => Promise.reject(new Error('denied')))],
  ['has no clipboard', () => vi.stubGlobal('navigator', {})],
])('copies a selection if the browser %s, and restores the focus', async (_, prepare) => {
  prepare()
  const button = document.body.appendChild(document.createElement('button'))
  button.focus()
  await copyToClipboard('+1 555 0100')
  expect(selected).toEqual(['+1 555 0100'])
  expect(document.activeElement).toBe(button)

  vi.mocked(document.execCommand).mockReturnValue(false)
  await expect(copyToClipboard('x')).rejects.toThrow('returned false')
  expect(document.querySelector('textarea')).toBeNull()
  button.remove()
})
