import { useId } from 'react'
import { useTranslation } from 'react-i18next'
import { VantriInput } from '@/ui/fields/vantri-input'
import { Dropdown } from '@/ui/select/dropdown'
import { isPrimaryKey, type KeyDraft, setKeyTarget, setParkingSlot } from './key-draft'
import { findKeyFunction } from './key-functions'
import type { KeyOptions } from './key-options'
import styles from './key-table.module.css'
import type { getKeyError } from './layout'
import type { ChangeKey } from './use-key-layout'

interface KeyValueProps {
  row: KeyDraft
  choices: KeyOptions
  fault: ReturnType<typeof getKeyError>
  onChange: ChangeKey
}

/** The field for the extension, phone number or parking lot of a key. */
export function KeyValue({ row, choices, fault, onChange }: KeyValueProps) {
  const { t } = useTranslation()
  const { kind, preset } = findKeyFunction(row.function) ?? {}
  const faultId = useId()
  const name = `${t('devices.buttons.columnValue')} ${row.position}`
  switch (kind) {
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
    case 'parking_slot':
      return (
        <Dropdown
          aria-label={name}
          items={choices.parkingLots}
          selectedValue={Number(row.value)}
          onSelect={slot => onChange(row, key => setParkingSlot(key, Number(slot)))}
        />
      )
    case 'line':
    case 'presence':
    case 'voicemail': {
      const { items, targets, isUnknown } =
        choices[kind === 'line' ? 'lines' : kind === 'presence' ? 'watchable' : 'boxes']
      return (
        <>
          <Dropdown
            aria-label={name}
            aria-invalid={fault !== undefined || undefined}
            aria-describedby={fault && faultId}
            items={items}
            placeholder={isUnknown ? t('devices.common.loading') : ''}
            selectedValue={row.extensionId ?? ''}
            onSelect={id =>
              onChange(row, key =>
                setKeyTarget(
                  key,
                  targets.find(target => target.id === id),
                ),
              )
            }
            disabled={isPrimaryKey(row)}
          />
          {fault && (
            <p id={faultId} className={styles.fault}>
              {t(`devices.buttons.${fault}`)}
            </p>
          )}
        </>
      )
    }
    default:
      return '--'
  }
}
