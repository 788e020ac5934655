// The functions of the keys of a desk phone, in the order of the menu.
import type { ParseKeys } from 'i18next'
import { SUPPORT_PHONE_NUMBER } from '@/core/platform/deployment'

/** The stored name of a function. */
type FunctionKind = 'line' | 'rollover' | 'speed_dial' | 'presence' | 'parking_slot' | 'voicemail'

interface KeyFunction {
  /** Identifies the option in the menu. Only `kind` is stored. */
  value: string
  text: ParseKeys
  kind?: FunctionKind
  /** The values of a preset speed dial. Phones show the label, which is not translated. */
  preset?: { number: string; label: string }
}

export const PHONE_KEY_FUNCTIONS: readonly KeyFunction[] = [
  { value: '', text: 'devices.buttons.functionBlank' },
  { value: 'line', text: 'devices.buttons.functionLine', kind: 'line' },
  { value: 'rollover', text: 'devices.buttons.functionRollover', kind: 'rollover' },
  { value: 'speed_dial', text: 'devices.buttons.functionSpeedDial', kind: 'speed_dial' },
  { value: 'presence', text: 'devices.buttons.functionPresence', kind: 'presence' },
  { value: 'parking_slot', text: 'devices.buttons.functionParkingLot', kind: 'parking_slot' },
  { value: 'voicemail', text: 'devices.buttons.functionSharedVoicemail', kind: 'voicemail' },
  ...createPresets([
    [
      'speed_dial__vantri_support',
      'devices.buttons.presetVantriSupport',
      SUPPORT_PHONE_NUMBER.digits,
      'Vantri Support',
    ],
    ['speed_dial__star10', 'devices.buttons.presetLoginQueue', '*10', 'Login Q'],
    ['speed_dial__star11', 'devices.buttons.presetLogoutQueue', '*11', 'Logout Q'],
    ['speed_dial__star999', 'devices.buttons.presetBlockCaller', '*999', 'Block'],
    ['speed_dial__star3', 'devices.buttons.presetOpenClose', '*3', 'Open/Close'],
    ['dtmf__star20', 'devices.buttons.presetPauseResumeRecording', '*20', 'Pause/Resume'],
    ['speed_dial__star98', 'devices.buttons.presetAlternateVm', '*98', 'Alt VM'],
    ['speed_dial__star60', 'devices.buttons.preset911History', '*60', '911 Hist'],
  ]),
]

/** The functions for keys of expansion modules, which have no lines of their own. */
export const SIDECAR_KEY_FUNCTIONS = PHONE_KEY_FUNCTIONS.filter(
  ({ kind }) => kind !== 'line' && kind !== 'rollover',
)

const FUNCTIONS_BY_VALUE = new Map(PHONE_KEY_FUNCTIONS.map(entry => [entry.value, entry]))

export function findPhoneKeyFunction(value: string): KeyFunction | undefined {
  return FUNCTIONS_BY_VALUE.get(value)
}

/** Returns the `value` of the menu option for the preset with the number and the label of a stored speed dial. */
export function findSpeedDialPresetId(number: string, label: string): string | undefined {
  return PHONE_KEY_FUNCTIONS.find(
    ({ preset }) => preset && preset.number === number && (!label || label === preset.label),
  )?.value
}

const ALIASES: Record<string, string> = {
  empty: '',
  blank: '',
  n_a: '',
  blf: 'presence',
  blf_presence: 'presence',
  shared_voicemail: 'voicemail',
  shared_voicemail_box: 'voicemail',
}

/** Returns the name of a stored function. Older phones store its label instead, such as "BLF-Presence". */
export function normalizeKeyFunctionName(stored: string | null | undefined): string {
  const name = (stored ?? '')
    .trim()
    .toLowerCase()
    .replace(/[\s-]+/g, '_')
  return ALIASES[name] ?? name
}

function createPresets(
  rows: [value: string, text: ParseKeys, number: string, label: string][],
): KeyFunction[] {
  return rows.map(([value, text, number, label]) => ({
    value,
    text,
    kind: 'speed_dial',
    preset: { number, label },
  }))
}
