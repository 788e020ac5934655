import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useSearchParams } from 'react-router'
import { FeatureFlag, useFeatureFlag } from '@/core/analytics/feature-flags'
import { isDesktopApp } from '@/core/platform/platform'
import {
  formatReleaseChannelName,
  useAvailableReleaseChannels,
  useBuildChannelAndUpdateChannel,
} from '@/core/updates/release-channels'
import { checkForUpdates } from '@/core/updates/update-actions'
import { CountBadge, CountBadgeVariant } from '@/ui/badge/count-badge'
import { SettingsPageBody, SettingsPanel } from '@/ui/card/settings-layout'
import { ChannelSwitcher } from './channel-switcher'
import { ReleaseNotificationsToggle } from './release-notifications-toggle'
import styles from './update-settings.module.css'

/** Settings for the release channel of the desktop app, and for emails about new releases. */
export function UpdateSettings() {
  return isDesktopApp() && <Sections />
}

function Sections() {
  const { t } = useTranslation()
  const { isEnabled } = useFeatureFlag(FeatureFlag.ReleaseNotifications)
  useUpdateCheckFromLink()
  return (
    <SettingsPageBody title={t('baseSettings.updates')}>
      <SettingsPanel id="release-channel" className={styles.panel}>
        <h3 className={styles.title}>{t('updateSettings.channelSwitcher.title')}</h3>
        <p>{t('updateSettings.channelSwitcher.description')}</p>
        <ChannelSwitcher />
      </SettingsPanel>
      {isEnabled && (
        <SettingsPanel id="release-notifications" className={styles.panel}>
          <h3 className={styles.title}>
            {t('updateSettings.releaseNotifications.title')}{' '}
            <CountBadge count={t('experimentsState.badge.beta')} variant={CountBadgeVariant.Beta} />
          </h3>
          <Description />
          <ReleaseNotificationsToggle />
        </SettingsPanel>
      )}
    </SettingsPageBody>
  )
}

function Description() {
  const { t } = useTranslation()
  const { channels } = useAvailableReleaseChannels()
  const name = useBuildChannelAndUpdateChannel()?.buildChannel ?? ''
  const isNamed = !['prod', 'dev'].includes(name) && channels?.some(channel => channel.name === name)
  return (
    <p>
      {isNamed
        ? t('updateSettings.releaseNotifications.descriptionWithChannel', {
            channel: formatReleaseChannelName(name, channels),
          })
        : t('updateSettings.releaseNotifications.description')}
    </p>
  )
}

/**
 * Checks for updates if the link of an email has opened `/settings/updates?check`. The parameter is removed, so that
 * returning to the page doesn't check again.
 */
function useUpdateCheckFromLink(): void {
  const [search, setSearch] = useSearchParams()
  const shouldCheck = search.has('check')
  useEffect(() => {
    if (!shouldCheck) return
    setSearch(
      params => {
        params.delete('check')
        return params
      },
      { replace: true },
    )
    checkForUpdates()
  }, [shouldCheck, setSearch])
}
