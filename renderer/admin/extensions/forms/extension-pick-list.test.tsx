/*
 * Renders the pick list with real state around it and uses it through clicks and keys. The cases
 * cover the limit, the focus after adding, the order of assigned items and the labels of ids that
 * aren't in the list.
 */
import { render, screen, within } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { ExtensionPickList } from './extension-pick-list'

/**
 * The id equals the index, so id 36 has the number 137.
 */
const LINES = Array.from({ length: 40 }, (_, index) => ({
  id: index,
  label: `${101 + index} — Desk ${index}`,
}))

function Group({ initialIds }: { initialIds: number[] }) {
  const [ids, setIds] = useState(initialIds)
  return (
    <ExtensionPickList
      items={LINES}
      otherLabels={new Map([[500, '900 — Closed desk']])}
      assignedIds={ids}
      onToggle={id => setIds(ids.includes(id) ? ids.filter(assignedId => assignedId !== id) : [...ids, id])}
      noun="members"
      maxCount={37}
    />
  )
}

const pane = (name: RegExp) => within(screen.getByRole('region', { name }))
const add = (name: string) => screen.getByRole('button', { name: `Add ${name}` })

it('does not exceed the maximum, and shows why', async () => {
  // Ids 0 to 35 are assigned, which leaves room for one more.
  render(<Group initialIds={LINES.slice(0, 36).map(({ id }) => id)} />)
  await userEvent.click(add('137 — Desk 36'))
  expect(screen.getByText('Assigned members: 37 / 37')).toBeTruthy()
  // The button of the next row gets the focus.
  expect(document.activeElement).toBe(add('138 — Desk 37'))
  // The list is full now, so Enter on the focused button must not add a 38th member.
  await userEvent.keyboard('{Enter}')
  expect(screen.getByText('Assigned members: 37 / 37')).toBeTruthy()
  // A search without matches empties the pane, which makes its message visible.
  await userEvent.type(screen.getByRole('textbox'), 'nowhere{Enter}')
  expect(screen.getByText('Maximum of 37 members reached.')).toBeTruthy()
})

it('keeps the order of assigned items, and the labels of those that are no longer offered', async () => {
  render(<Group initialIds={[7, 500, 999, 3]} />)
  const assigned = () =>
    pane(/^Assigned/)
      .getAllByRole('listitem')
      .map(row => row.textContent)
  // Each text ends with the label of the row's button. Id 999 has no label anywhere, so its number
  // stands in.
  expect(assigned()).toEqual([
    '108 — Desk 7Remove',
    '900 — Closed deskRemove',
    '#999Remove',
    '104 — Desk 3Remove',
  ])
  await userEvent.click(screen.getByRole('button', { name: 'Remove #999' }))
  // The search ignores case and outer spaces, and the added item goes to the end.
  await userEvent.type(screen.getByRole('textbox'), ' DESK 12 ')
  await userEvent.click(add('113 — Desk 12'))
  expect(assigned()).toEqual([
    '108 — Desk 7Remove',
    '900 — Closed deskRemove',
    '104 — Desk 3Remove',
    '113 — Desk 12Remove',
  ])
})
