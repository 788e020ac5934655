/*
 * Chooses the input for a key's value by the kind of its function: a text field for numbers, a
 * list of parking lots, or a list of extensions or voicemail boxes. Each input passes `onChange` a
 * function that derives the new key from the current one. The field holds no state of its own.
 */
import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { isFirstLineKey, type PhoneKeyDraft, setPhoneKeyExtension, setPhoneKeyParkingSlot } from './key-draft'
import { findPhoneKeyFunction } from './key-functions'
import type { PhoneKeyOptions } from './key-options'
import styles from './key-table.module.css'
import type { getPhoneKeyErrorKind } from './phone-key-layout'
import type { ChangePhoneKey } from './use-key-layout'

interface KeyValueProps {
  row: PhoneKeyDraft
  options: PhoneKeyOptions
  error: ReturnType<typeof getPhoneKeyErrorKind>
  onChange: ChangePhoneKey
}

/** The field for the extension, phone number or parking lot of a key. */
export function PhoneKeyValueField({ row, options, error, onChange }: KeyValueProps) {
  const { t } = useTranslation()
  // An unknown function has no entry. The empty object then leaves `kind` undefined, which leads
  // to the default case.
  const { kind, preset } = findPhoneKeyFunction(row.function) ?? {}
  const errorId = useId()
  const name = `${t('devices.buttons.columnValue')} ${row.position}`
  switch (kind) {
    // A preset brings its own number, so the field shows it but cannot be edited.
    case 'speed_dial':
      return (
        <VantriInput
          aria-label={name}
          placeholder={t('devices.buttons.phoneNumberPlaceholder')}
          disabled={preset !== undefined}
          value={row.number}
          onChange={({ target }) => onChange(row, key => ({ ...key, number: target.value }))}
        />
      )
    // The key stores the slot as text and the options use numbers, so "5901" must become 5901 to
    // be found. An empty value becomes 0, which matches no lot.
    case 'parking_slot':
      return (
        <Dropdown
          aria-label={name}
          items={options.parkingLots}
          selectedValue={Number(row.value)}
          onSelect={slot => onChange(row, key => setPhoneKeyParkingSlot(key, Number(slot)))}
        />
      )
    case 'line':
    case 'presence':
    case 'voicemail': {
      // Lines and boxes start with an empty option. Choosing it finds no target, so
      // `setPhoneKeyExtension` gets undefined. The watchable list has no such option.
      const { items, targets, isLoading } =
        options[kind === 'line' ? 'lines' : kind === 'presence' ? 'watchable' : 'boxes']
      return (
        <>
          <Dropdown
            aria-label={name}
            aria-invalid={error !== undefined || undefined}
            aria-describedby={error && errorId}
            items={items}
            placeholder={isLoading ? t('devices.common.loading') : ''}
            selectedValue={row.extensionId ?? ''}
            onSelect={id =>
              onChange(row, key =>
                setPhoneKeyExtension(
                  key,
                  targets.find(target => target.id === id),
                ),
              )
            }
            disabled={isFirstLineKey(row)}
          />
          {error && (
            <p id={errorId} className={styles.error}>
              {t(`devices.buttons.${error}`)}
            </p>
          )}
        </>
      )
    }
    // Reached by functions without a value to edit, such as rollover, and by unknown ones.
    default:
      return '--'
  }
}
