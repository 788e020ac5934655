import { useMutation, useQuery } from '@tanstack/react-query'
import { useId, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { changeRecord } from '@/core/records/changes'
import { isInactiveExtension } from '@/core/records/extensions'
import type { MobileDevice } from '@/core/service/extension-records'
import { getApiFamilies } from '@/core/session/use-api'
import { StatusBadge } from '@/ui/badge/status-badge'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import { DetailSection } from '@/ui/card/detail-section'
import { ActiveStateDialog } from '../../actions/active-state-dialog'
import styles from '../extension-forms.module.css'
import { mobileDevicesQuery } from './line-queries'
import type { LineExtensionDetails } from './line-values'

/** Details of a line for staff. Their buttons take effect without saving the form. */
export function LineTechnicalDetailsSection({ pbxId, line }: { pbxId: number; line: LineExtensionDetails }) {
  const { t } = useTranslation()
  const id = useId()
  const [isOpen, setIsOpen] = useState(false)
  const [isConfirming, setIsConfirming] = useState(false)
  const state = isInactiveExtension(line) ? 'inactive' : 'active'
  return (
    <div className={styles.details}>
      <DetailSection
        title={
          <>
            {t('extensions.edit.line.details')}
            <StatusBadge
              status={state}
              config={{
                active: { label: t('extensions.filters.active'), colorPalette: 'green' },
                inactive: { label: t('extensions.row.inactive'), colorPalette: 'gray' },
              }}
            />
          </>
        }
        areActionsAlwaysVisible
        actions={
          <>
            <VantriButton
              size="sm"
              variant={ButtonVariant.Default_100}
              aria-expanded={isOpen}
              aria-controls={isOpen ? id : undefined}
              onClick={() => setIsOpen(!isOpen)}
            >
              {t(`extensions.edit.line.${isOpen ? 'collapseDetails' : 'expandDetails'}`)}
            </VantriButton>
            <VantriButton size="sm" variant={ButtonVariant.Default_200} onClick={() => setIsConfirming(true)}>
              {t(`extensions.edit.line.${state === 'active' ? 'deactivate' : 'activate'}`)}
            </VantriButton>
          </>
        }
      >
        {isOpen && (
          <div id={id}>
            <Details pbxId={pbxId} line={line} />
          </div>
        )}
      </DetailSection>
      <ActiveStateDialog
        pbxId={pbxId}
        line={isConfirming ? line : undefined}
        onClose={() => setIsConfirming(false)}
      />
    </div>
  )
}

function Details({ pbxId, line }: { pbxId: number; line: LineExtensionDetails }) {
  const { t } = useTranslation()
  const devices = useQuery(mobileDevicesQuery(pbxId, line.id))
  const { extensions } = getApiFamilies()
  const reset = useMutation({
    mutationFn: () => changeRecord('extension', extensions.resetSipSecret(pbxId, line.id)),
    onSuccess: () => showSuccessToast({ message: t('extensions.edit.line.sipSecretReset') }),
    onError: failure => showApiErrorToast(failure, { title: t('extensions.edit.line.sipSecretResetFailed') }),
  })
  const clear = useMutation({
    mutationFn: () => changeRecord('extension', extensions.clearDialNow(line.id)),
    onSuccess: () => showSuccessToast({ message: t('extensions.edit.line.dialNowCleared') }),
  })
  const dialNow = formatDialNow(line.dial_now)
  return (
    <DetailRows>
      <DetailRow label={t('extensions.edit.line.pbxUuid')}>{line.pbx?.uuid}</DetailRow>
      <DetailRow label={t('extensions.edit.line.pbxName')}>{line.pbx?.name}</DetailRow>
      <DetailRow label={t('extensions.edit.line.sipSecret')}>
        {line.sip_secret || '—'}
        <VantriButton
          size="sm"
          variant={ButtonVariant.Default_200}
          className={styles.change}
          isLoading={reset.isPending}
          onClick={() => reset.mutate()}
        >
          {t('extensions.edit.line.reset')}
        </VantriButton>
      </DetailRow>
      <DetailRow label={t('extensions.edit.line.extensionUuid')}>{line.uuid}</DetailRow>
      <DetailRow label={t('extensions.edit.line.dialNow')}>
        {dialNow || t('schedule.list.common.notAvailable')}
        <VantriButton
          size="sm"
          variant={ButtonVariant.Default_200}
          className={styles.change}
          disabled={!dialNow}
          isLoading={clear.isPending}
          onClick={() => clear.mutate()}
        >
          {t('extensions.edit.line.clear')}
        </VantriButton>
      </DetailRow>
      <DetailRow label={t('extensions.edit.line.assignedProfileMobileDevices')}>
        {devices.data &&
          (devices.data.length > 0 ? renderDevices(devices.data) : t('extensions.common.none'))}
      </DetailRow>
    </DetailRows>
  )
}

function renderDevices(devices: readonly MobileDevice[]) {
  return devices.map(({ id, name, os, app_version }) => (
    <span
      key={id}
      className={styles.device}
      title={[os, app_version && `v${app_version}`].filter(Boolean).join(' • ')}
    >
      {name}
    </span>
  ))
}

function formatDialNow(value: LineExtensionDetails['dial_now']): string {
  if (typeof value === 'string') return value.trim()
  const { cellular, dial_now: number } = value ?? {}
  return cellular && number ? `Cell: ${cellular}, Dial Now: ${number}` : cellular || number || ''
}
