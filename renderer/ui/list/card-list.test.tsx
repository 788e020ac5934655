import { render, screen, waitFor } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { expect, it } from 'vitest'
import { useClientSideRecordList } from '@/core/cache/record-list'
import '@/core/texts/app-i18n'
import { ConfirmDialog } from '../dialog/confirm-dialog'
import { CardList, useFocusAfterCardDeletion } from './card-list'

function Cards({ names }: { names: string[] }) {
  const [records, setRecords] = useState(names.map(name => ({ id: name })))
  const [idToDelete, setIdToDelete] = useState<string>()
  const { listRef, handleOpen, handleDeleted, getFinalFocus } = useFocusAfterCardDeletion()
  const query = { data: records, error: null, errorUpdateCount: 0, refetch: async () => ({ isError: false }) }
  const list = useClientSideRecordList({ query, records, readText: ({ id }) => id })
  const close = () => setIdToDelete(undefined)
  return (
    <>
      <CardList
        {...{ list, listRef }}
        title="Cards"
        subtitle=""
        search={{ label: 'Search', placeholder: '' }}
        actions={null}
        emptyState={null}
        noResults={{ title: '', description: '' }}
        errorTitle=""
        renderCard={({ id }) => (
          <>
            <a href={`/${id}`}>{id}</a>
            <button
              type="button"
              onClick={({ currentTarget }) => {
                handleOpen(currentTarget)
                setIdToDelete(id)
              }}
            >
              Delete {id}
            </button>
          </>
        )}
      />
      <ConfirmDialog
        open={idToDelete !== undefined}
        title=""
        message=""
        confirmLabel="Confirm"
        cancelLabel="Cancel"
        finalFocusEl={getFinalFocus}
        onClose={close}
        onConfirm={() => {
          close()
          handleDeleted()
          setRecords(records.filter(({ id }) => id !== idToDelete))
        }}
      />
    </>
  )
}

it('shows the first card of each page', async () => {
  render(<Cards names={Array.from({ length: 30 }, (_, index) => `card ${index + 1}`)} />)
  const getScroller = () => screen.getByRole('list').parentElement as HTMLElement
  getScroller().scrollTop = 900
  await userEvent.click(screen.getByRole('button', { name: '2' }))
  screen.getByRole('link', { name: 'card 26' })
  expect(getScroller().scrollTop).toBe(0)
})

it.each([
  ['the next card', ['a', 'b', 'c'], 'b', 'Confirm', { role: 'link', name: 'c' }],
  ['the previous card after the last one', ['a', 'b'], 'b', 'Confirm', { role: 'link', name: 'a' }],
  ['the search field after the only card', ['a'], 'a', 'Confirm', { role: 'textbox', name: 'Search' }],
  ['the button if the user cancels', ['a', 'b'], 'a', 'Cancel', { role: 'button', name: 'Delete a' }],
])('moves the focus to %s', async (_target, names, id, answer, { role, name }) => {
  render(<Cards names={names} />)
  await userEvent.click(screen.getByRole('button', { name: `Delete ${id}` }))
  await userEvent.click(await screen.findByRole('button', { name: answer }))
  await waitFor(() => expect(document.activeElement).toBe(screen.getByRole(role, { name })))
})
