// What the keys of a phone can be bound to.
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { MenuItem } from '@/ui/menu/anchored-menu'
import type { KeyTarget } from './key-draft'
import { KEY_FUNCTIONS, SIDECAR_FUNCTIONS } from './key-functions'
import type { KeyType } from './layout'
import { PARKING_LOTS } from './parking-slots'

/** A choice of targets; an empty value stands for none. */
interface TargetChoice {
  /**
   * Empty both when there are no targets and when they haven't loaded; `isUnknown` tells these
   * apart.
   */
  targets: readonly KeyTarget[]
  /**
   * May begin with an entry for "none", so an index here doesn't have to match one in `targets`.
   */
  items: readonly MenuItem<number | ''>[]
  /** The service hasn't answered yet: that is not "none". */
  isUnknown: boolean
}

export interface KeyChoices {
  lines: TargetChoice
  /**
   * Leaves out the primary extension and has no entry for "none".
   */
  watchable: TargetChoice
  boxes: TargetChoice
  parkingLots: readonly MenuItem<number | ''>[]
}

interface KeyChoicesOptions {
  lines: readonly KeyTarget[] | undefined
  boxes: readonly KeyTarget[] | undefined
  primaryExtensionId: number | undefined
}

/**
 * The result stays the same object until the translation or an input changes. Callers should pass
 * stable arrays, or the lists are built anew on each render.
 */
export function useKeyChoices({ lines, boxes, primaryExtensionId }: KeyChoicesOptions): KeyChoices {
  const { t } = useTranslation()
  return useMemo(() => {
    const none: MenuItem<number | ''> = { value: '', content: t('devices.buttons.extensionNone') }
    return {
      lines: toChoice(lines, [none]),
      watchable: toChoice(lines?.filter(({ id }) => id !== primaryExtensionId)),
      boxes: toChoice(boxes, [none]),
      parkingLots: PARKING_LOTS.map(({ slot, lot }) => ({
        value: slot,
        content: t('devices.buttons.parkingLotOption', { number: lot }),
      })),
    }
  }, [t, lines, boxes, primaryExtensionId])
}

/**
 * With `first` set to the "none" entry, two targets give three items, and undefined targets give
 * that entry alone with `isUnknown` set.
 */
function toChoice(
  targets: readonly KeyTarget[] | undefined,
  first: MenuItem<number | ''>[] = [],
): TargetChoice {
  return {
    targets: targets ?? [],
    items: [...first, ...(targets ?? []).map(target => ({ value: target.id, content: nameTarget(target) }))],
    isUnknown: targets === undefined,
  }
}

function nameTarget({ number, name }: KeyTarget): string {
  return name ? `${number} - ${name}` : number
}

const DIVIDER: MenuItem<string> = { value: 'divider', content: '------------', clickDisabled: true }

/** Two blocks: what a key can be, and speed dials that are set up already. */
export const FUNCTION_ITEMS: Record<KeyType, readonly MenuItem<string>[]> = {
  LineButton: toItems(KEY_FUNCTIONS),
  SidecarButton: toItems(SIDECAR_FUNCTIONS),
}

/**
 * Puts the divider before the first preset, so presets must come after the other functions. The
 * list needs at least one: an index of -1 would place the divider before the last item.
 */
function toItems(functions: typeof KEY_FUNCTIONS): MenuItem<string>[] {
  const firstPreset = functions.findIndex(({ preset }) => preset)
  const items: MenuItem<string>[] = functions.map(({ value, text }) => ({ value, content: text }))
  return items.toSpliced(firstPreset, 0, DIVIDER)
}
