/*
 * Drives the field with a parent that stores the tags, from typing up to the limit of two and back
 * below it, and checks text, error, tags and focus on the way.
 */
import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { TagInput } from './tag-input'

function Emails() {
  const [tags, setTags] = useState<string[]>([])
  return (
    <TagInput
      label="Emails"
      placeholder="Enter one"
      guideText="Two at most"
      valueType="email"
      maxTags={2}
      tags={tags}
      isValid={value => value.includes('@')}
      onChange={setTags}
    />
  )
}

it('turns valid values into tags, leaves invalid ones in the field, and is read-only at its limit', async () => {
  render(<Emails />)
  const field = screen.getByRole<HTMLInputElement>('textbox', { name: 'Emails' })
  // The comma alone commits nothing. Enter splits the whole text, turns the address into a tag and
  // leaves `anna` behind.
  await userEvent.type(field, 'anna@a.example, anna{Enter}')
  expect(field.value).toBe('anna')
  expect(screen.getByText(/This value is not a valid email/)).toBeDefined()
  await userEvent.clear(field)
  await userEvent.type(field, 'ben@a.example,cy@a.example{Enter}')
  const removals = screen.getAllByRole('button').map(button => button.getAttribute('aria-label'))
  // One place was left, so the second of the two new addresses is dropped.
  expect(removals).toEqual(['Remove anna@a.example', 'Remove ben@a.example'])
  expect(field.readOnly).toBe(true)
  // The focus moves in an animation frame, hence the wait.
  await waitFor(() => expect(document.activeElement?.getAttribute('aria-label')).toBe('Remove ben@a.example'))
  await userEvent.keyboard('{Enter}')
  await waitFor(() => expect(document.activeElement).toBe(field))
  expect(field.readOnly).toBe(false)
})
