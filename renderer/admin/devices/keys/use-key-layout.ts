import { replaceEqualDeep } from '@tanstack/react-query'
import { useCallback, useLayoutEffect, useMemo, useRef, useState } from 'react'
import type { PhoneKey } from '../key-layout'
import type { PhoneKeyDraft } from './key-draft'
import { findPhoneKeyFunction } from './key-functions'
import {
  movePhoneKeyItem,
  type PhoneKeyLayout,
  type PhoneKeyLayoutRules,
  type PhoneKeyType,
  renumberPhoneKeys,
  replacePhoneKey,
  toPhoneKeyLayout,
  toPhoneKeys,
} from './phone-key-layout'

interface KeyLayoutOptions extends PhoneKeyLayoutRules {
  buttons: readonly PhoneKey[]
  /** Called after each change with all keys, and with the layouts before and after it. */
  onChange: (buttons: PhoneKey[], before: PhoneKeyLayout, after: PhoneKeyLayout) => void
}

export type ChangePhoneKey = (
  key: PhoneKeyDraft,
  change: (key: PhoneKeyDraft, layout: PhoneKeyLayout) => PhoneKeyDraft,
) => void

const NOBODY: readonly number[] = []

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
  const [order, setOrder] = useState<Record<PhoneKeyType, readonly number[]>>({
    LineButton: NOBODY,
    SidecarButton: NOBODY,
  })
  const [dialled, setDialled] = useState<ReadonlySet<string>>(new Set())
  const read = useMemo(
    () => toPhoneKeyLayout(buttons, { lineCount, sidecarCount, primaryExtensionId }),
    [buttons, lineCount, sidecarCount, primaryExtensionId],
  )
  const next = useMemo(() => {
    // A user who types *100 enters the preset *10 on the way. Switching to the preset would disable the field.
    const keep = (key: PhoneKeyDraft, index: number) =>
      dialled.has(nameRow(order, key.type, index)) && findPhoneKeyFunction(key.function)?.preset
        ? { ...key, function: 'speed_dial' }
        : key
    return { LineButton: read.LineButton.map(keep), SidecarButton: read.SidecarButton.map(keep) }
  }, [read, dialled, order])
  // Unchanged keys stay the same objects, so their rows don't render again.
  const [layout, setLayout] = useState<PhoneKeyLayout>(next)
  const current = useMemo(() => replaceEqualDeep(layout, next), [layout, next])
  if (current !== layout) setLayout(current)

  const latest = useRef({ layout: current, order, onChange })
  useLayoutEffect(() => {
    latest.current = { layout: current, order, onChange }
  })
  const changeKey: ChangePhoneKey = useCallback((key, change) => {
    const before = latest.current.layout
    const changed = change(key, before)
    const after = replacePhoneKey(before, changed)
    const row = nameRow(latest.current.order, key.type, key.position - 1)
    setDialled(rows => {
      const others = [...rows].filter(other => other !== row)
      return new Set(changed.function === 'speed_dial' ? [...others, row] : others)
    })
    latest.current.onChange(toPhoneKeys(after), before, after)
  }, [])
  /** Returns false if the key cannot be moved there. */
  const moveKey = useCallback((type: PhoneKeyType, from: number, to: number): boolean => {
    const { layout: before, order: old, onChange: tell } = latest.current
    const keys = before[type]
    const moved = movePhoneKeyItem(keys, type, from, to)
    const rows = movePhoneKeyItem(
      keys.map((_, index) => old[type][index] ?? index),
      type,
      from,
      to,
    )
    if (!moved || !rows) return false
    setOrder({ ...old, [type]: [...rows, ...old[type].slice(rows.length)] })
    const after = { ...before, [type]: renumberPhoneKeys(moved) }
    tell(toPhoneKeys(after), before, after)
    return true
  }, [])
  return {
    layout: current,
    /** Returns the id of the row at this index. It moves with the key. */
    nameRow: useCallback((type: PhoneKeyType, index: number) => nameRow(order, type, index), [order]),
    changeKey,
    moveKey,
  }
}

function nameRow(order: Record<PhoneKeyType, readonly number[]>, type: PhoneKeyType, index: number): string {
  return `${type}-${order[type][index] ?? index}`
}
