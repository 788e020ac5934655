import { act, render, renderHook, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { describe, expect, it, vi } from 'vitest'
import { ListToolbar } from './list-toolbar'
import { buildPageList } from './page-list'
import { PaginationControls } from './pagination-controls'
import { formatRecordRange, getRecordRange } from './record-range'
import { SortableColumnHeader } from './sortable-column-header'
import { usePagination } from './use-pagination'

it.each([
  [1, 4, '1 2 3 4'],
  [3, 5, '1 2 3 →4 5'],
  [2, 6, '1 2 3 →5 6'],
  [1, 20, '1 2 3 →8 20'],
  [4, 20, '1 →2 4 5 20'],
  [10, 20, '1 →5 10 11 20'],
  [19, 20, '1 →13 18 19 20'],
])('shows on page %i of %i the buttons %s', (currentPage, totalPages, expected) => {
  const entries = buildPageList(currentPage, totalPages)
  expect(entries.map(entry => (typeof entry === 'number' ? entry : `→${entry.targetPage}`)).join(' ')).toBe(
    expected,
  )
})

it('returns the offset and limit of the current page, and moves back if that page no longer exists', () => {
  const { result, rerender } = renderHook(({ total }) => usePagination(total), {
    initialProps: { total: 60 },
  })
  act(() => result.current.setCurrentPage(3))
  expect(result.current).toMatchObject({ offset: 50, limit: 25, totalPages: 3 })
  rerender({ total: 30 })
  expect(result.current).toMatchObject({ currentPage: 2, offset: 25 })
  act(() => result.current.setPageSize('All'))
  expect(result.current).toMatchObject({ currentPage: 1, offset: 0, limit: 10_000, totalPages: 1 })
})

describe('the range of records', () => {
  it.each([
    [3, 25, 60, '51—60 of 60'],
    [1, 'All', 60, '1—60 of 60'],
    [1, 25, 0, '0 of 0'],
  ] as const)('on page %i with page size %s and %i records is %s', (page, size, total, text) => {
    const range = getRecordRange(page, size, total)
    expect(range && formatRecordRange(range, undefined, 'pagination')).toBe(text)
  })

  it('fills the placeholders that a translation has left', () => {
    const range = { start: 1, end: 2, total: 3 }
    expect(formatRecordRange(range, () => '{{start}} à {{end}} {{unit}}', 'list')).toBe('1 à 2 {{unit}}')
  })
})

it('moves from page to page, but not while one loads', async () => {
  const onPageChange = vi.fn()
  const createControls = (isLoading: boolean) => (
    <PaginationControls currentPage={4} totalPages={20} i18nPrefix="list" {...{ onPageChange, isLoading }} />
  )
  const { rerender } = render(createControls(false))
  for (const name of ['Previous page', 'Jump to page 2', '5', 'Next page']) {
    await userEvent.click(screen.getByRole('button', { name }))
  }
  expect(onPageChange.mock.calls).toEqual([[3], [2], [5], [5]])
  expect(screen.getByRole('button', { current: 'page' }).textContent).toBe('4')
  rerender(createControls(true))
  onPageChange.mockClear()
  for (const button of screen.getAllByRole('button')) await userEvent.click(button)
  expect(onPageChange).not.toHaveBeenCalled()
})

function ThreePages() {
  const [currentPage, onPageChange] = useState(2)
  return <PaginationControls totalPages={3} i18nPrefix="list" {...{ currentPage, onPageChange }} />
}

it('keeps the focus on the button that has led to the last page', async () => {
  render(<ThreePages />)
  const next = screen.getByRole('button', { name: 'Next page' })
  next.focus()
  await userEvent.keyboard('{Enter}{Enter}')
  expect(screen.getByRole('button', { current: 'page' }).textContent).toBe('3')
  expect([document.activeElement, next.getAttribute('aria-disabled')]).toEqual([next, 'true'])
})

it.each([
  [500, true],
  [501, false],
])('offers to show all %i records on one page: %s', async (totalCount, isOffered) => {
  const onPageSizeChange = vi.fn()
  render(
    <ListToolbar
      showToolbar
      pageSize={25}
      currentPage={1}
      onPageChange={() => {}}
      {...{ totalCount, onPageSizeChange }}
    />,
  )
  const select = screen.getByRole('combobox', { name: 'Results per page:' })
  expect(screen.queryByRole('option', { name: 'All' }) !== null).toBe(isOffered)
  await userEvent.selectOptions(select, isOffered ? 'All' : '50')
  expect(onPageSizeChange).toHaveBeenCalledExactlyOnceWith(isOffered ? 'All' : 50)
})

it('keeps "All" selected after the list has grown beyond the limit for this option', () => {
  const noop = () => {}
  const page = { currentPage: 1, onPageChange: noop, onPageSizeChange: noop }
  render(<ListToolbar showToolbar pageSize="All" totalCount={501} {...page} />)
  expect(screen.getByRole<HTMLSelectElement>('combobox').value).toBe('All')
})

it('sorts a column in ascending order first, and reverses it with the next click', async () => {
  const onSortChange = vi.fn()
  const onOrderingChange = vi.fn()
  render(
    <table>
      <thead>
        <tr>
          <SortableColumnHeader
            label="Name"
            field="name"
            sortField="name"
            direction="asc"
            onSortChange={onSortChange}
          />
          <SortableColumnHeader
            label="Age"
            field="age"
            sortField="name"
            direction="asc"
            onSortChange={onSortChange}
          />
          <SortableColumnHeader
            label="City"
            field="city"
            ordering="-city"
            onOrderingChange={onOrderingChange}
          />
          <SortableColumnHeader label="Zip" field="zip" ordering="zip" onOrderingChange={onOrderingChange} />
        </tr>
      </thead>
    </table>,
  )
  const headers = screen.getAllByRole('columnheader')
  expect(headers.map(header => header.getAttribute('aria-sort'))).toEqual([
    'ascending',
    'none',
    'descending',
    'ascending',
  ])
  for (const button of screen.getAllByRole('button')) await userEvent.click(button)
  expect(onSortChange.mock.calls).toEqual([
    ['name', 'desc'],
    ['age', 'asc'],
  ])
  expect(onOrderingChange.mock.calls).toEqual([['city'], ['-zip']])
})
