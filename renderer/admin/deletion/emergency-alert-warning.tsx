import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { useUserSession } from '@/core/session/use-user-session'
import { systemSettingsQuery } from '@/core/settings/system-settings'
import { AlertBanner } from '@/ui/text/alert-banner'

interface EmergencyAlertWarningProps {
  /** The UUID of the extension that the user is about to delete or deactivate. */
  uuid: string | undefined
  /** Precedes the text, for a dialog about several extensions. */
  name?: string | undefined
}

/** Renders nothing unless the extension receives the emergency alerts of the PBX. */
export function EmergencyAlertRecipientWarning({ uuid, name }: EmergencyAlertWarningProps) {
  const { t } = useTranslation()
  const pbxId = useUserSession(session => session.pbxId)
  const { data: settings } = useQuery(systemSettingsQuery(pbxId))
  if (!uuid || settings?.alert_911 !== uuid) return null
  return (
    <AlertBanner role="alert">
      {name && <strong>{name}: </strong>}
      {t('extensions.deleteDialog.receivesEmergencyAlerts')}
    </AlertBanner>
  )
}
