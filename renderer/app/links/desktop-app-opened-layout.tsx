/*
 * Frames the pages that a browser tab shows around a launch of the desktop app. The calling page
 * supplies the title and its own content, and the layout adds a link to the installer for users
 * whose app didn't open.
 */
import type { ReactNode } from 'react'
import { useTranslation } from 'react-i18next'
import { AuthCard, AuthCardContent } from '@/app/sign-in-frame/auth-card'
import { LoginLayout } from '@/app/sign-in-frame/login-layout'
import { openInNewTab } from '@/core/page/new-tab'
import { useDesktopInstallerUrl } from '@/ui/branding/use-partner-branding'
import { TextButton, TextButtonVariant } from '@/ui/button/text-button'
import styles from './desktop-app-opened-layout.module.css'

interface DesktopAppCardProps {
  title: string
  /**
   * Placed directly in the card, so it may hold paragraphs and buttons. `footer` is wrapped in a
   * `<p>` and must therefore be inline content.
   */
  children: ReactNode
  /** Text below the link to the installer. */
  footer?: ReactNode
}

/** A page that the browser shows after it has opened the desktop app. */
export function DesktopAppOpenedLayout({ title, children, footer }: DesktopAppCardProps) {
  const { t } = useTranslation()
  // Opened in a new tab, so that this page and its buttons stay available during the download.
  const installerUrl = useDesktopInstallerUrl()
  return (
    <LoginLayout>
      <AuthCard>
        <AuthCardContent className={styles.content}>
          <h1 className={styles.title}>{title}</h1>
          {children}
          <p className={styles.hint}>
            {t('openApp.fallbackPrompt')}{' '}
            <TextButton variant={TextButtonVariant.Info} onLinkClick={() => openInNewTab(installerUrl)}>
              {t('openApp.downloadButton')}
            </TextButton>
          </p>
          {footer && <p className={styles.hint}>{footer}</p>}
        </AuthCardContent>
      </AuthCard>
    </LoginLayout>
  )
}
