import { Shuffle } from 'lucide-react'
import { memo } from 'react'
import { useTranslation } from 'react-i18next'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { FormField } from '@/ui/fields/form-field'
import { VantriInput } from '@/ui/fields/vantri-input'
import { CopyMacAddressButton } from './copy-mac-address-button'
import styles from './mac-address-input.module.css'

interface MacAddressInputProps {
  value: string
  onChange: (text: string) => void
  onBlur?: () => void
  onEnterKey?: () => void
  error?: string | undefined
  /** Whether the service is checking if the address is available. */
  validating?: boolean
  disabled?: boolean
  required?: boolean
  /** Asks for confirmation before a random address replaces this one. */
  confirmOnGenerate?: boolean
  /** Adds a button that copies the address in the format of provisioning URLs. */
  showProvisioningCopy?: boolean
}

/** A field for the MAC address of a phone, with a button that generates one. */
export const MacAddressInput = memo(function MacAddressInput({
  value,
  onChange,
  onBlur,
  onEnterKey,
  error,
  validating = false,
  disabled = false,
  required = false,
  confirmOnGenerate = false,
  showProvisioningCopy = false,
}: MacAddressInputProps) {
  const { t } = useTranslation()
  const generate = () => onChange(generateMacAddress())
  const handleGenerateClick = () => {
    if (!confirmOnGenerate) return generate()
    openConfirmationDialog({
      getTexts: t => ({
        title: t('devices.form.generateRandomMacConfirmTitle'),
        message: t('devices.form.generateRandomMacConfirmDescription'),
        confirmText: t('devices.form.generateRandomMacConfirmAction'),
        cancelText: t('devices.common.cancel'),
      }),
      isDestructive: true,
      onConfirm: generate,
    })
  }
  return (
    <FormField
      label={t('devices.form.macAddress')}
      help={validating && t('devices.form.checkingUniqueness')}
      {...{ error, required, disabled }}
    >
      <div className={styles.row}>
        <VantriInput
          className={styles.address}
          placeholder={t('devices.form.macPlaceholder')}
          autoComplete="off"
          spellCheck={false}
          value={value}
          onChange={({ target }) => onChange(target.value)}
          onBlur={onBlur}
          onKeyDown={event => {
            if (event.key !== 'Enter' || event.nativeEvent.isComposing) return
            event.preventDefault()
            if (!event.repeat) onEnterKey?.()
          }}
        />
        {showProvisioningCopy && <CopyMacAddressButton address={value} disabled={disabled} />}
        <IconButton
          actionIcon={Shuffle}
          variant={IconButtonVariant.Default_100}
          tooltipText={t('devices.form.generateRandomMac')}
          disabled={disabled}
          onClick={handleGenerateClick}
        />
      </div>
    </FormField>
  )
})

/** Returns a random address that no manufacturer uses. */
function generateMacAddress(): string {
  const [first = 0, ...others] = crypto.getRandomValues(new Uint8Array(6))
  // The lowest two bits mark the address as locally administered and unicast.
  const bytes = [(first & 0b1111_1100) | 0b10, ...others]
  return bytes.map(byte => byte.toString(16).padStart(2, '0').toUpperCase()).join(':')
}
