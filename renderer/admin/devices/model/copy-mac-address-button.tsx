import { Check, Copy, X } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { announce } from '@/core/announcements/announcer'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { Tooltip } from '@/ui/button/tooltip'
import { copyToClipboard } from '@/ui/copy/copy-to-clipboard'
import { stripMacSeparators } from '../mac-address'

const OUTCOME_DISPLAY_MS = 1_500
const ICONS = { idle: Copy, copied: Check, failed: X }

/** A button that copies a MAC address in the format of provisioning URLs: in lower case and without separators. */
export function CopyMacAddressButton({ address, disabled }: { address: string; disabled: boolean }) {
  const { t } = useTranslation()
  const [outcome, setOutcome] = useState<keyof typeof ICONS>('idle')
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined)
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
      clearTimeout(timer.current)
    }
  }, [])
  const value = stripMacSeparators(address).toLowerCase()
  const texts = {
    idle: t('devices.form.copyProvisioningMacHint'),
    copied: t('devices.form.copyProvisioningMacCopied', { replace: { value } }),
    failed: t('devices.form.copyProvisioningMacFailed'),
  }
  const copy = async () => {
    const next = await copyToClipboard(value).then(
      () => 'copied' as const,
      () => 'failed' as const,
    )
    if (!isMounted.current) return
    setOutcome(next)
    announce(texts[next], next === 'failed' ? 'assertive' : 'polite')
    clearTimeout(timer.current)
    timer.current = setTimeout(() => setOutcome('idle'), OUTCOME_DISPLAY_MS)
  }
  return (
    <Tooltip content={texts[outcome]} closeOnClick={false}>
      <IconButton
        actionIcon={ICONS[outcome]}
        variant={IconButtonVariant.Default_100}
        ariaLabel={t('devices.form.copyProvisioningMac')}
        disabled={disabled || value.length !== 12}
        onClick={() => void copy()}
      />
    </Tooltip>
  )
}
