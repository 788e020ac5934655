import { replaceEqualDeep } from '@tanstack/react-query'
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { PhoneKey } from '../key-layout'
import type { PhoneKeyDraft } from './key-draft'
import { findPhoneKeyFunction } from './key-functions'
import {
  getChangedPhoneKeys,
  movePhoneKeyRow,
  type PhoneKeyLayout,
  type PhoneKeyLayoutOptions,
  type PhoneKeyPanelKind,
  renumberPhoneKeys,
  replacePhoneKey,
  toPhoneKeyLayout,
} from './phone-key-layout'

interface KeyLayoutOptions extends PhoneKeyLayoutOptions {
  buttons: readonly PhoneKey[]
  /** Called after each change with the changed keys, and with the layouts before and after it. */
  onChange: (changedKeys: PhoneKey[], before: PhoneKeyLayout, after: PhoneKeyLayout) => void
}

export type ChangePhoneKey = (
  key: PhoneKeyDraft,
  change: (key: PhoneKeyDraft, layout: PhoneKeyLayout) => PhoneKeyDraft,
) => void

const NO_ROWS: readonly number[] = []

/**
 * Returns the keys as the editor shows them. The calling component stores the keys. This hook only stores an id for
 * each row, which stays the same when the row moves.
 */
export function usePhoneKeyLayout({
  buttons,
  onChange,
  lineCount,
  sidecarCount,
  primaryExtensionId,
}: KeyLayoutOptions) {
  const [order, setOrder] = useState<Record<PhoneKeyPanelKind, readonly number[]>>({
    LineButton: NO_ROWS,
    SidecarButton: NO_ROWS,
  })
  const [speedDialRows, setSpeedDialRows] = useState<ReadonlySet<string>>(new Set())
  const storedLayout = useMemo(
    () => toPhoneKeyLayout(buttons, { lineCount, sidecarCount, primaryExtensionId }),
    [buttons, lineCount, sidecarCount, primaryExtensionId],
  )
  const newLayout = useMemo(() => {
    // A user who types *100 enters the preset *10 on the way. Switching to the preset would disable the field.
    const keepSpeedDial = (key: PhoneKeyDraft, index: number) =>
      speedDialRows.has(getRowId(order, key.type, index)) && findPhoneKeyFunction(key.function)?.preset
        ? { ...key, function: 'speed_dial' }
        : key
    return {
      LineButton: storedLayout.LineButton.map(keepSpeedDial),
      SidecarButton: storedLayout.SidecarButton.map(keepSpeedDial),
    }
  }, [storedLayout, speedDialRows, order])
  // Unchanged keys stay the same objects, so their rows don't render again.
  const [layout, setLayout] = useState<PhoneKeyLayout>(newLayout)
  const current = useMemo(() => replaceEqualDeep(layout, newLayout), [layout, newLayout])
  if (current !== layout) setLayout(current)

  const latest = useRef({ layout: current, order, onChange })
  useLayoutEffect(() => {
    latest.current = { layout: current, order, onChange }
  })
  const changeKey: ChangePhoneKey = useCallback((key, change) => {
    const before = latest.current.layout
    const changed = change(key, before)
    const after = replacePhoneKey(before, changed)
    const row = getRowId(latest.current.order, key.type, key.position - 1)
    setSpeedDialRows(rows => {
      const others = [...rows].filter(other => other !== row)
      return new Set(changed.function === 'speed_dial' ? [...others, row] : others)
    })
    latest.current.onChange(getChangedPhoneKeys(before, after), before, after)
  }, [])
  /** Returns false if the key cannot be moved there. */
  const moveKey = useCallback((type: PhoneKeyPanelKind, from: number, to: number): boolean => {
    const { layout: before, order: previousOrder, onChange: notify } = latest.current
    const keys = before[type]
    const movedKeys = movePhoneKeyRow(keys, type, from, to)
    const rows = movePhoneKeyRow(
      keys.map((_, index) => previousOrder[type][index] ?? index),
      type,
      from,
      to,
    )
    if (!movedKeys || !rows) return false
    setOrder({ ...previousOrder, [type]: [...rows, ...previousOrder[type].slice(rows.length)] })
    const after = { ...before, [type]: renumberPhoneKeys(movedKeys) }
    notify(getChangedPhoneKeys(before, after), before, after)
    return true
  }, [])
  return {
    layout: current,
    /** Returns the id of the row at this index. The id moves with the key. */
    getRowId: useCallback((type: PhoneKeyPanelKind, index: number) => getRowId(order, type, index), [order]),
    changeKey,
    moveKey,
  }
}

function getRowId(
  order: Record<PhoneKeyPanelKind, readonly number[]>,
  type: PhoneKeyPanelKind,
  index: number,
): string {
  return `${type}-${order[type][index] ?? index}`
}
