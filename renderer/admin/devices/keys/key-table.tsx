/*
 * Renders the keys of one panel as a sortable table and reports moves to the caller. A drop and an
 * arrow key in a row both end in `move`, which asks the caller to move the key and announces the
 * new position only on success. The order itself belongs to the caller: the table only derives row
 * ids from it and remembers whether a drag is running.
 */
import {
  closestCenter,
  DndContext,
  type DragEndEvent,
  PointerSensor,
  useSensor,
  useSensors,
} from '@dnd-kit/core'
import { SortableContext, verticalListSortingStrategy } from '@dnd-kit/sortable'
import { useCallback, useEffect, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import type { PhoneKeyDraft } from './key-draft'
import type { PhoneKeyOptions } from './key-options'
import { PhoneKeyRow } from './key-row'
import styles from './key-table.module.css'
import { getPhoneKeyErrorKind, type PhoneKeyLayoutErrors, type PhoneKeyPanelKind } from './phone-key-layout'
import type { ChangePhoneKey } from './use-key-layout'

interface KeyTableProps {
  type: PhoneKeyPanelKind
  rows: readonly PhoneKeyDraft[]
  /**
   * Must return a unique id for each index, because the ids serve as React keys and as the drag
   * library's items.
   */
  getRowId: (type: PhoneKeyPanelKind, index: number) => string
  options: PhoneKeyOptions
  errors: PhoneKeyLayoutErrors
  onChange: ChangePhoneKey
  /** Returns false if the key cannot be moved there. */
  onMove: (type: PhoneKeyPanelKind, from: number, to: number) => boolean
}

/** A drag starts after 4 pixels, so that pressing the handle doesn't start one. */
const POINTER_SENSOR_OPTIONS = { activationConstraint: { distance: 4 } }
/** Turns off the announcements of the drag library, because the table announces moved keys itself. */
const NO_ANNOUNCEMENTS = {
  announcements: {
    onDragStart: () => undefined,
    onDragOver: () => undefined,
    onDragEnd: () => undefined,
    onDragCancel: () => undefined,
  },
  screenReaderInstructions: { draggable: '' },
}

export function PhoneKeyTable({ type, rows, getRowId, options, errors, onChange, onMove }: KeyTableProps) {
  const { t } = useTranslation()
  // There is no keyboard sensor, because the handle of each row deals with the arrow keys itself.
  const sensors = useSensors(useSensor(PointerSensor, POINTER_SENSOR_OPTIONS))
  const total = rows.length
  // After a move the number of rows is unchanged, so the ids are only read again if `getRowId` is
  // a new function.
  const ids = useMemo(
    () => Array.from({ length: total }, (_, index) => getRowId(type, index)),
    [total, type, getRowId],
  )
  const move = useCallback(
    (keyType: PhoneKeyPanelKind, from: number, to: number) => {
      // The index counts from 0 and the announced position from 1: a move to index 2 of 8 rows
      // announces position 3. A refused move stays silent.
      if (onMove(keyType, from, to)) announce(t('devices.buttons.buttonMoved', { position: to + 1, total }))
    },
    [onMove, t, total],
  )
  const [isDragging, setIsDragging] = useState(false)
  useEffect(() => {
    if (!isDragging) return
    // During a drag, Escape only cancels the drag. It must not close a dialog around the table.
    const ignoreEscape = (event: KeyboardEvent) => event.key === 'Escape' && event.preventDefault()
    // Capturing on the window runs this before the handlers of elements inside the page. The event
    // still travels on, so the drag library can see Escape and cancel.
    window.addEventListener('keydown', ignoreEscape, { capture: true })
    // The `capture` option must match the one used for adding, or the listener would stay.
    return () => window.removeEventListener('keydown', ignoreEscape, { capture: true })
  }, [isDragging])
  const handleDragEnd = ({ active, over }: DragEndEvent) => {
    setIsDragging(false)
    // `over` is null if the drag ends over no row. Dropping a row on itself gives two equal
    // indexes, which `onMove` has to refuse.
    if (over) move(type, ids.indexOf(String(active.id)), ids.indexOf(String(over.id)))
  }
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={NO_ANNOUNCEMENTS}
      onDragStart={() => setIsDragging(true)}
      onDragCancel={() => setIsDragging(false)}
      onDragEnd={handleDragEnd}
    >
      <div className={styles.scroller}>
        <table className={styles.table}>
          <thead>
            <tr>
              <td />
              <th scope="col">{t('devices.buttons.columnNumber')}</th>
              <th scope="col">{t('devices.buttons.columnFunction')}</th>
              <th scope="col">{t('devices.buttons.columnValue')}</th>
              <th scope="col">{t('devices.buttons.columnLabel')}</th>
            </tr>
          </thead>
          <tbody>
            <SortableContext items={ids} strategy={verticalListSortingStrategy}>
              {rows.map((row, index) => {
                // `ids` has as many entries as `rows`, so the fallback only satisfies the type.
                const id = ids[index] ?? ''
                // Keying by id rather than by index lets React move the existing row, with its
                // focused handle, when the id moves along.
                return (
                  <PhoneKeyRow
                    key={id}
                    error={getPhoneKeyErrorKind(row, errors)}
                    onMove={move}
                    {...{ id, row, options, onChange }}
                  />
                )
              })}
            </SortableContext>
          </tbody>
        </table>
      </div>
    </DndContext>
  )
}
