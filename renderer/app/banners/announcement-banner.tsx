/*
 * Shows one announcement and hands the user's actions to callbacks. It holds no state for
 * dismissing or collapsing: a button calls back, and the result returns through the `announcement`
 * prop. An effect reports the banner as shown once it is visible and has critical ones read out.
 * The keys of those are kept at module level, so mounting the banner again doesn't repeat them.
 */
import { ChevronDown, ChevronUp, Info, OctagonAlert, TriangleAlert, X } from 'lucide-react'
import { useEffect } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { announce } from '@/core/announcements/announcer'
import { isAppPath } from '@/core/page/link-target'
import { openInNewTab } from '@/core/page/new-tab'
import { IconButton, IconButtonVariant } from '@/ui/button/icon-button'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { LazyMarkdown, markdownToPlainText } from '@/ui/text/lazy-markdown'
import type { AnnouncementEvent, AnnouncementView } from '../announcements/announcement-records'
import styles from './announcement-banner.module.css'
import { BannerFrame } from './banner-frame'

interface AnnouncementBannerProps {
  announcement: AnnouncementView
  /** Whether the user sees this banner now. The others are mounted, too. */
  isVisible: boolean
  onTrack: (announcement: AnnouncementView, event: AnnouncementEvent) => void
  onDismiss: (announcement: AnnouncementView) => void
  onCollapsedChange: (announcement: AnnouncementView, isCollapsed: boolean) => void
}

/**
 * Looked up by severity, so a severity added to the feed format needs an entry here.
 */
const APPEARANCES = {
  info: { icon: Info, palette: 'blue', label: 'announcementBanner.infoLabel' },
  warning: { icon: TriangleAlert, palette: 'orange', label: 'announcementBanner.warningLabel' },
  critical: { icon: OctagonAlert, palette: 'red', label: 'announcementBanner.criticalLabel' },
} as const

/** Keys of the critical announcements that were sent to screen readers since the page loaded. */
const announcedKeys = new Set<string>()

export function AnnouncementBanner({
  announcement,
  isVisible,
  onTrack,
  onDismiss,
  onCollapsedChange,
}: AnnouncementBannerProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const { severity, title, body, cta, dismissMode, isCollapsed } = announcement
  const { icon, palette, label } = APPEARANCES[severity]
  // useAnnouncements builds new view objects when it renders, so this effect can run repeatedly
  // for one visible banner. The handler behind `onTrack` has to tolerate that, as trackOnce does,
  // and announceOnce filters by key.
  useEffect(() => {
    // Being mounted isn't enough to count as shown, since hidden banners are mounted as well.
    if (!isVisible) return
    onTrack(announcement, 'shown')
    if (announcement.severity === 'critical') announceOnce(announcement)
  }, [isVisible, announcement, onTrack])

  // The click is tracked before the page changes. In-app paths go through the router, which keeps
  // the app loaded; other links open in a new tab.
  const openLink = (url: string) => {
    onTrack(announcement, 'cta_clicked')
    if (isAppPath(url)) navigate(url)
    else openInNewTab(url)
  }
  const buttonProps = {
    variant: IconButtonVariant.Default_000,
    size: 'sm',
    tooltipPlacement: 'left',
  } as const
  // The collapse button needs a body, because without one there is nothing to fold away. In the
  // mode `none` neither button appears, so the banner stays as it is.
  const actions = (
    <>
      {cta && (
        <VantriButton
          className={styles.cta}
          variant={ButtonVariant.Default_100}
          size="sm"
          onClick={() => openLink(cta.url)}
        >
          {cta.label}
        </VantriButton>
      )}
      {dismissMode === 'collapse' && body && (
        <IconButton
          {...buttonProps}
          actionIcon={isCollapsed ? ChevronDown : ChevronUp}
          tooltipText={t(isCollapsed ? 'announcementBanner.expand' : 'announcementBanner.collapse')}
          aria-expanded={!isCollapsed}
          onClick={() => onCollapsedChange(announcement, !isCollapsed)}
        />
      )}
      {dismissMode === 'dismiss' && (
        <IconButton
          {...buttonProps}
          actionIcon={X}
          tooltipText={t('announcementBanner.dismiss')}
          onClick={() => onDismiss(announcement)}
        />
      )}
    </>
  )
  // Collapsing removes only the body; the title and the actions remain, including the button that
  // expands it again.
  return (
    <BannerFrame
      palette={palette}
      icon={icon}
      actions={actions}
      aria-label={t(label, { title })}
      data-severity={severity}
    >
      <p className={styles.title}>{title}</p>
      {body && !isCollapsed && (
        <div className={styles.body}>
          <LazyMarkdown>{body}</LazyMarkdown>
        </div>
      )}
    </BannerFrame>
  )
}

/** Announces a critical announcement to screen readers, interrupting what they read. */
async function announceOnce({ key, title, body }: AnnouncementView): Promise<void> {
  if (announcedKeys.has(key)) return
  // Added before the await below, so a second call that arrives while the Markdown is being
  // converted stops at the check. The key contains the version, so a new version is read out
  // again.
  announcedKeys.add(key)
  // The body is converted first, so that Markdown signs aren't read aloud. Title and body are
  // joined as one message, because a second assertive one could cut off the first.
  announce(body ? `${title}. ${await markdownToPlainText(body)}` : title, 'assertive')
}
