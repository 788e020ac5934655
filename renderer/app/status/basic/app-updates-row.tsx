import type { TFunction } from 'i18next'
import { RefreshCw } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { checkForUpdates, installDownloadedUpdate, updateAnyway } from '@/core/updates/update-actions'
import {
  isCheckingOrDownloadingUpdate,
  isUpdateDownloaded,
  useAppUpdateState,
} from '@/core/updates/update-state'
import { useAppUpdatesHealth } from '../use-health'
import { type StatusActionDefinition, StatusRow } from './status-row'

/** Shown only in the desktop app, because browsers always load the latest pages. */
export function AppUpdatesRow() {
  const { t } = useTranslation()
  const health = useAppUpdatesHealth()
  const actions = useUpdateActions(t)
  const permissionReports = useAppUpdateState(({ permissionReports }) => permissionReports)
  const isUnknown = useAppUpdateState(
    ({ lastCheck, permissionHelpUrl, blocked }) =>
      lastCheck === 'pending' && permissionHelpUrl === null && blocked === null,
  )
  useEffect(() => {
    if (isUnknown) checkForUpdates()
  }, [isUnknown])
  return (
    health && (
      <StatusRow
        icon={RefreshCw}
        title={t('statusPanel.rowAppUpdates')}
        health={health}
        actions={actions}
        outcome={permissionReports}
      />
    )
  )
}

function useUpdateActions(t: TFunction): StatusActionDefinition[] {
  const helpUrl = useAppUpdateState(({ permissionHelpUrl }) => permissionHelpUrl)
  const blocked = useAppUpdateState(state => state.blocked)
  const isReady = useAppUpdateState(isUpdateDownloaded)
  const isBusy = useAppUpdateState(isCheckingOrDownloadingUpdate)
  if (helpUrl !== null) {
    return [
      {
        label: t('updatePermissionBanner.howToFix'),
        isLink: true,
        onClick: () => openInNewTab(helpUrl),
      },
      { label: t('statusPanel.checkAgain'), onClick: checkForUpdates },
      { label: t('updatePermissionBanner.updateAnyway'), onClick: updateAnyway },
    ]
  }
  if (blocked) {
    const { downloadUrl } = blocked
    if (!downloadUrl) return []
    const label = t('updateBlockedBanner.downloadLatest')
    return [{ label, isLink: true, onClick: () => openInNewTab(downloadUrl) }]
  }
  if (isReady) return [{ label: t('updateCheck.restartAndUpdate'), onClick: installDownloadedUpdate }]
  return isBusy ? [] : [{ label: t('updateCheck.checkForUpdates'), onClick: checkForUpdates }]
}
