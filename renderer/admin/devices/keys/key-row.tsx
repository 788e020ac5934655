/*
 * Renders one phone key as a draggable table row with its position, function, value and label. The
 * outer row handles moving: it subscribes to the drag library and turns the arrow keys into calls
 * of `onMove`. The inner cells handle editing: a choice or typed text goes to `onChange` with a
 * function that builds the new key from the current one. The row keeps no state, so edits show
 * only when the caller passes a new `row`.
 */
import { useSortable } from '@dnd-kit/sortable'
import { GripVertical } from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { changePhoneKeyFunction, isFirstLineKey, type PhoneKeyDraft } from './key-draft'
import { findPhoneKeyFunction } from './key-functions'
import { PHONE_KEY_FUNCTION_ITEMS, type PhoneKeyOptions } from './key-options'
import styles from './key-table.module.css'
import { PhoneKeyValueField } from './key-value'
import {
  findParkingSlotsOfOtherKeys,
  type getPhoneKeyErrorKind,
  type PhoneKeyPanelKind,
} from './phone-key-layout'
import type { ChangePhoneKey } from './use-key-layout'

interface KeyRowProps {
  /** The id of the row, which stays the same when the row moves. */
  id: string
  /**
   * `position` in it counts from 1, while `onMove` takes indexes from 0.
   */
  row: PhoneKeyDraft
  options: PhoneKeyOptions
  /**
   * A plain string or undefined, which `memo` compares by value. Passing the whole errors object
   * instead would render each row again whenever that object is replaced.
   */
  error: ReturnType<typeof getPhoneKeyErrorKind>
  onChange: ChangePhoneKey
  onMove: (type: PhoneKeyPanelKind, from: number, to: number) => void
}

const DROP_TRANSITION = { duration: 200, easing: 'ease' }
/**
 * The filter also drops the divider and the presets. It runs once here, so the first row gets the
 * same array at each render.
 */
const LINE_FUNCTION_ITEMS = PHONE_KEY_FUNCTION_ITEMS.LineButton.filter(({ value }) => value === 'line')

/** Edits one key. The row is moved by dragging its handle, or with the arrow keys. */
export const PhoneKeyRow = memo(function KeyRow({ id, row, onMove, ...cells }: KeyRowProps) {
  const { t } = useTranslation()
  const isFixed = isFirstLineKey(row)
  // Only dragging is disabled for the first line key. Its row remains a drop target, so a drop on
  // it still reaches `onMove`.
  const { setNodeRef, setActivatorNodeRef, listeners, transform, transition, isDragging } = useSortable({
    id,
    disabled: { draggable: isFixed },
    transition: DROP_TRANSITION,
  })
  const index = row.position - 1
  return (
    <tr
      ref={setNodeRef}
      data-index={index}
      style={{
        transform: transform ? `translateY(${transform.y}px)` : undefined,
        transition,
        opacity: isDragging ? 0.5 : undefined,
      }}
    >
      <td>
        {!isFixed && (
          <IconButton
            ref={setActivatorNodeRef}
            className={styles.handle}
            actionIcon={GripVertical}
            variant={IconButtonVariant.Default_100}
            size="sm"
            ariaLabel={t('devices.buttons.moveButton', { number: row.position })}
            onPointerDown={event => listeners?.onPointerDown?.(event)}
            onKeyDown={event => {
              if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return
              // Otherwise the arrow key would also scroll the page or the table.
              event.preventDefault()
              // For the key at position 3, the index is 2 and ArrowUp asks for a move from 2 to 1.
              // The range is not checked here: ArrowDown in the last row asks for an index past
              // the end, so `onMove` must refuse it.
              onMove(row.type, index, event.key === 'ArrowUp' ? index - 1 : index + 1)
            }}
          />
        )}
      </td>
      <KeyCells row={row} {...cells} />
    </tr>
  )
})

/** The cells of a row. They are memoized, because the row renders at each step of a drag. */
const KeyCells = memo(function KeyCells({
  row,
  options,
  error,
  onChange,
}: Omit<KeyRowProps, 'id' | 'onMove'>) {
  const { t } = useTranslation()
  const isFixed = isFirstLineKey(row)
  // Undefined if the function is not known. The label cell then shows "--", as it does for a
  // rollover key.
  const kind = findPhoneKeyFunction(row.function)?.kind
  const availableFunctions = isFixed ? LINE_FUNCTION_ITEMS : PHONE_KEY_FUNCTION_ITEMS[row.type]
  // An unknown function is an option too: otherwise Enter in the opened menu would replace it.
  const functions = availableFunctions.some(({ value }) => value === row.function)
    ? availableFunctions
    : [
        { value: row.function, content: row.unsupportedKey?.button_label || row.function },
        ...availableFunctions,
      ]
  // The taken parking slots are computed inside the update, from the layout it receives. The cells
  // therefore need no layout prop, which would defeat their memoization at each edit of another
  // key.
  return (
    <>
      <td>{row.position}</td>
      <td>
        <Dropdown
          aria-label={`${t('devices.buttons.columnFunction')} ${row.position}`}
          items={functions}
          searchable={false}
          selectedValue={row.function}
          onSelect={next =>
            onChange(row, (key, layout) =>
              changePhoneKeyFunction(key, next, {
                watchable: options.watchable.targets,
                usedSlots: findParkingSlotsOfOtherKeys(layout, key),
              }),
            )
          }
          disabled={isFixed}
        />
      </td>
      <td>
        <PhoneKeyValueField {...{ row, options, error, onChange }} />
      </td>
      <td>
        {kind && kind !== 'rollover' ? (
          <VantriInput
            aria-label={`${t('devices.buttons.columnLabel')} ${row.position}`}
            placeholder={t('devices.buttons.optionalLabelPlaceholder')}
            value={row.label}
            onChange={({ target }) => onChange(row, key => ({ ...key, label: target.value }))}
          />
        ) : (
          '--'
        )}
      </td>
    </>
  )
})
