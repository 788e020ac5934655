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
import { getPhoneKeyError, type PhoneKeyLayoutErrors, type PhoneKeyType } from './phone-key-layout'
import type { ChangePhoneKey } from './use-key-layout'

interface KeyTableProps {
  type: PhoneKeyType
  rows: readonly PhoneKeyDraft[]
  nameRow: (type: PhoneKeyType, index: number) => string
  choices: PhoneKeyOptions
  faults: PhoneKeyLayoutErrors
  onChange: ChangePhoneKey
  /** Returns false if the key cannot be moved there. */
  onMove: (type: PhoneKeyType, from: number, to: number) => boolean
}

/** A drag starts after 4 pixels, so that pressing the handle doesn't start one. */
const DRAG = { activationConstraint: { distance: 4 } }
/** Turns off the announcements of the drag library, because the table announces moved keys itself. */
const SILENT = {
  announcements: {
    onDragStart: () => undefined,
    onDragOver: () => undefined,
    onDragEnd: () => undefined,
    onDragCancel: () => undefined,
  },
  screenReaderInstructions: { draggable: '' },
}

export function PhoneKeyTable({ type, rows, nameRow, choices, faults, onChange, onMove }: KeyTableProps) {
  const { t } = useTranslation()
  const sensors = useSensors(useSensor(PointerSensor, DRAG))
  const total = rows.length
  const ids = useMemo(
    () => Array.from({ length: total }, (_, index) => nameRow(type, index)),
    [total, type, nameRow],
  )
  const move = useCallback(
    (ofType: PhoneKeyType, from: number, to: number) => {
      if (onMove(ofType, from, to)) announce(t('devices.buttons.buttonMoved', { position: to + 1, total }))
    },
    [onMove, t, total],
  )
  const [isDragging, setIsDragging] = useState(false)
  useEffect(() => {
    if (!isDragging) return
    // During a drag, Escape only cancels the drag. It must not close a dialog around the table.
    const keepEscape = (event: KeyboardEvent) => event.key === 'Escape' && event.preventDefault()
    window.addEventListener('keydown', keepEscape, { capture: true })
    return () => window.removeEventListener('keydown', keepEscape, { capture: true })
  }, [isDragging])
  const drop = ({ active, over }: DragEndEvent) => {
    setIsDragging(false)
    if (over) move(type, ids.indexOf(String(active.id)), ids.indexOf(String(over.id)))
  }
  return (
    <DndContext
      sensors={sensors}
      collisionDetection={closestCenter}
      accessibility={SILENT}
      onDragStart={() => setIsDragging(true)}
      onDragCancel={() => setIsDragging(false)}
      onDragEnd={drop}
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
                const id = ids[index] ?? ''
                return (
                  <PhoneKeyRow
                    key={id}
                    fault={getPhoneKeyError(row, faults)}
                    onMove={move}
                    {...{ id, row, choices, onChange }}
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
