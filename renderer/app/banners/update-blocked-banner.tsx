/*
 * Shows a warning for as long as the update state holds a blocked entry, with a download button if
 * that entry has a URL. It has no dismiss button, so it disappears only when the state changes.
 */
import { TriangleAlert } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { openInNewTab } from '@/core/page/new-tab'
import { useAppUpdateState } from '@/core/updates/update-state'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { BannerFrame } from './banner-frame'
import type { SystemBannerProps } from './banner-slots'

/** Shows that something on this computer blocks updates of the desktop app. */
export function UpdateBlockedBanner({ onShowCallback }: SystemBannerProps) {
  const { t } = useTranslation()
  const blocked = useAppUpdateState(state => state.blocked)
  const isShown = blocked !== null
  useEffect(() => onShowCallback(isShown), [isShown, onShowCallback])
  // The hooks must run before this return. The check also tells TypeScript that blocked isn't null
  // below.
  if (!isShown) return null
  const { downloadUrl } = blocked
  const download = downloadUrl && (
    <VantriButton size="sm" variant={ButtonVariant.Default_200} onClick={() => openInNewTab(downloadUrl)}>
      {t('updateBlockedBanner.downloadLatest')}
    </VantriButton>
  )
  return (
    <BannerFrame palette="orange" icon={TriangleAlert} actions={download}>
      {t('updateBlockedBanner.message')}
    </BannerFrame>
  )
}
