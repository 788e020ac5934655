/*
 * Shows the paging toolbar and the sortable headers, each driven by a small component that holds
 * the state and takes changes back through setters.
 */
import { useState } from 'react'
import { ListToolbar } from '@/ui/list/list-toolbar'
import { SortableColumnHeader } from '@/ui/list/sortable-column-header'
import { usePagination } from '@/ui/list/use-pagination'
import type { SamplesByComponent } from '../samples'

/**
 * The hook owns page and page size and is told the total, and the toolbar gets the same total, so
 * the two must not be given different numbers. A total of 0 is a sample too, for the record range
 * of an empty list.
 */
function Toolbar({ total, size = 'default' }: { total: number; size?: 'default' | 'sm' }) {
  const { pageSize, setPageSize, currentPage, setCurrentPage } = usePagination(total)
  return (
    <div style={{ width: '48rem', maxWidth: '100%' }}>
      <ListToolbar
        showToolbar
        showRecordRange
        totalCount={total}
        onPageSizeChange={setPageSize}
        onPageChange={setCurrentPage}
        {...{ pageSize, currentPage, size }}
      />
    </div>
  )
}

/**
 * Both headers share one ordering string, so sorting by one column replaces the sorting by the
 * other.
 */
function Table() {
  // Starts at the first header's field. Whatever string a header reports is stored as it is and
  // handed back to both.
  const [ordering, setOrdering] = useState('name')
  return (
    <table style={{ width: '16rem' }}>
      <thead>
        <tr>
          <SortableColumnHeader
            label="Name"
            field="name"
            ordering={ordering}
            onOrderingChange={setOrdering}
          />
          <SortableColumnHeader
            label="Number"
            field="number"
            ordering={ordering}
            onOrderingChange={setOrdering}
          />
        </tr>
      </thead>
    </table>
  )
}

export const samples: SamplesByComponent = {
  ListToolbar: {
    'of many pages': <Toolbar total={480} />,
    small: <Toolbar total={480} size="sm" />,
    'of no record': <Toolbar total={0} />,
  },
  SortableColumnHeader: { 'in a table': <Table /> },
}
