import type { TFunction } from 'i18next'
import { RefreshCw } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { checkForUpdates, installUpdate, updateAnyway } from '@/core/updates/update-actions'
import { isUpdateDownloaded, isUpdateInProgress, useUpdateState } from '@/core/updates/update-state'
import { useAppUpdatesHealth } from '../use-health'
import { type StatusAction, StatusRow } from './status-row'

/** Shown only in the desktop app, because browsers always load the latest pages. */
export function AppUpdatesRow() {
  const { t } = useTranslation()
  const health = useAppUpdatesHealth()
  const actions = useActions(t)
  const answers = useUpdateState(({ permissionAnswers }) => permissionAnswers)
  const isUnknown = useUpdateState(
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
        outcome={answers}
      />
    )
  )
}

function useActions(t: TFunction): StatusAction[] {
  const helpUrl = useUpdateState(({ permissionHelpUrl }) => permissionHelpUrl)
  const blocked = useUpdateState(state => state.blocked)
  const isReady = useUpdateState(isUpdateDownloaded)
  const isBusy = useUpdateState(isUpdateInProgress)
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
  if (isReady) return [{ label: t('updateCheck.restartAndUpdate'), onClick: installUpdate }]
  return isBusy ? [] : [{ label: t('updateCheck.checkForUpdates'), onClick: checkForUpdates }]
}
