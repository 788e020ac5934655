// The options for the functions of keys, and for their extensions, voicemail boxes and parking lots.
import { useMemo } from 'react'
import { useTranslation } from 'react-i18next'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'
import type { PhoneKeyExtension } from './key-draft'
import { PHONE_KEY_FUNCTIONS, SIDECAR_KEY_FUNCTIONS } from './key-functions'
import { PARKING_LOTS } from './parking-slots'
import type { PhoneKeyPanelKind } from './phone-key-layout'

/** Extensions or voicemail boxes as options. An empty value means none. */
interface TargetOptions {
  targets: readonly PhoneKeyExtension[]
  items: readonly MenuItemDefinition<number | ''>[]
  /** The targets have not loaded yet. */
  isLoading: boolean
}

export interface PhoneKeyOptions {
  lines: TargetOptions
  watchable: TargetOptions
  boxes: TargetOptions
  parkingLots: readonly MenuItemDefinition<number | ''>[]
}

interface KeyOptionsInput {
  lines: readonly PhoneKeyExtension[] | undefined
  boxes: readonly PhoneKeyExtension[] | undefined
  primaryExtensionId: number | undefined
}

/** Creates the options from the given lines and voicemail boxes, which the caller loads. */
export function usePhoneKeyOptions({ lines, boxes, primaryExtensionId }: KeyOptionsInput): PhoneKeyOptions {
  const { t } = useTranslation()
  return useMemo(() => {
    const none: MenuItemDefinition<number | ''> = { value: '', content: t('devices.buttons.extensionNone') }
    return {
      lines: toTargetOptions(lines, [none]),
      watchable: toTargetOptions(lines?.filter(({ id }) => id !== primaryExtensionId)),
      boxes: toTargetOptions(boxes, [none]),
      parkingLots: PARKING_LOTS.map(({ slot, lot }) => ({
        value: slot,
        content: t('devices.buttons.parkingLotOption', { number: lot }),
      })),
    }
  }, [t, lines, boxes, primaryExtensionId])
}

function toTargetOptions(
  targets: readonly PhoneKeyExtension[] | undefined,
  leadingItems: MenuItemDefinition<number | ''>[] = [],
): TargetOptions {
  return {
    targets: targets ?? [],
    items: [
      ...leadingItems,
      ...(targets ?? []).map(target => ({ value: target.id, content: formatTarget(target) })),
    ],
    isLoading: targets === undefined,
  }
}

function formatTarget({ number, name }: PhoneKeyExtension): string {
  return name ? `${number} - ${name}` : number
}

const DIVIDER: MenuItemDefinition<string> = { value: 'divider', content: '------------', clickDisabled: true }

/** The functions of a key and, below a divider, preset speed dials. */
export const PHONE_KEY_FUNCTION_ITEMS: Record<PhoneKeyPanelKind, readonly MenuItemDefinition<string>[]> = {
  LineButton: toItems(PHONE_KEY_FUNCTIONS),
  SidecarButton: toItems(SIDECAR_KEY_FUNCTIONS),
}

function toItems(functions: typeof PHONE_KEY_FUNCTIONS): MenuItemDefinition<string>[] {
  const firstPreset = functions.findIndex(({ preset }) => preset)
  const items: MenuItemDefinition<string>[] = functions.map(({ value, text }) => ({ value, content: text }))
  return items.toSpliced(firstPreset, 0, DIVIDER)
}
