import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { fetchChangelogForViewing, fetchChangelogHistory } from '@/core/desktop/changelog'
import { isDesktopApp } from '@/core/platform/platform'
import { VantriButton } from '@/ui/button/vantri-button'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { ModalDialog } from '@/ui/dialog/modal-dialog'
import { setModalState, useModalState } from '@/ui/dialog/modal-state'
import { EmptyState } from '@/ui/placeholder/empty-state'
import { LoadingState } from '@/ui/placeholder/loading-state'
import { LazyMarkdown } from '@/ui/text/lazy-markdown'
import type { ChangelogRelease } from '../../../bridge/updates'
import styles from './changelog-modal.module.css'

/** Lists the changes in each release of the desktop app. */
export function ChangelogModal() {
  const { t } = useTranslation()
  const { open } = useModalState('changelogModal')
  const close = () => setModalState('changelogModal', { open: false })
  return (
    <ModalDialog
      open={open}
      onClose={close}
      title={t('changelogModal.whatsNewLabel')}
      footer={<VantriButton onClick={close}>{t('changelogModal.doneButton')}</VantriButton>}
    >
      <Releases />
    </ModalDialog>
  )
}

function Releases() {
  const { t } = useTranslation()
  // Not cached, because there may be another release when the dialog opens again.
  const { data: releases, isPending } = useQuery({
    queryKey: ['changelog'],
    queryFn: fetchReleases,
    enabled: isDesktopApp(),
    gcTime: 0,
    staleTime: 0,
    refetchOnWindowFocus: false,
  })
  if (isDesktopApp() && isPending) return <LoadingState title={t('changelogModal.loadingData')} />
  if (!releases?.length) return <EmptyState title={t('changelogModal.noResults')} />
  return (
    <div className={styles.releases}>
      {releases.map((release, index) => (
        <CollapsibleSection
          key={release.version}
          isInitiallyOpen={index === 0}
          title={`${release.version}${index === 0 ? ` ${t('changelogModal.latest')}` : ''}`}
          note={formatReleaseDate(t('changelogModal.releasedLabel'), release)}
        >
          <div className={styles.notes}>
            <LazyMarkdown webLinksOnly>{release.body ?? ''}</LazyMarkdown>
          </div>
        </CollapsibleSection>
      ))}
    </div>
  )
}

async function fetchReleases(): Promise<ChangelogRelease[]> {
  const history = await fetchChangelogHistory()
  if (history?.releases?.length) return history.releases
  const current = await fetchChangelogForViewing()
  return current ? [current] : []
}

/** Formats the date as the system does, not in the language of the app. */
function formatReleaseDate(label: string, { published_at }: ChangelogRelease): string | undefined {
  const date = new Date(published_at ?? Number.NaN)
  return Number.isNaN(date.getTime()) ? undefined : `${label} ${date.toLocaleDateString()}`
}
