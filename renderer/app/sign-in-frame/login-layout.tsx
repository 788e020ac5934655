/*
 * Arranges a sign-in page in three parts: notices and desktop controls at the top, the content of
 * the page in the middle, and the build at the bottom. The desktop controls load separately inside
 * a `Suspense` without a fallback, so their place stays empty meanwhile and the content doesn't
 * wait for them.
 */
import { lazy, type ReactNode, Suspense, useState } from 'react'
import { isDesktopApp } from '@/core/platform/platform'
import { useAppVersion } from '@/core/platform/use-app-version'
import { useAuthentication } from '@/core/session/use-authentication'
import { classNames } from '@/ui/theme/class-names'
import { ClockSkewNotice } from '../clock-skew/clock-skew-notice'
import { useClockSkew } from '../clock-skew/use-clock-skew'
import { AuthScreenFrame } from './auth-screen-frame'
import { BuildChannelBadge } from './build-channel-badge'
import styles from './login-layout.module.css'

// Only the desktop app shows the region selector and the update button, so browsers don't load them.
const RegionSelector = lazy(async () => ({ default: (await import('./region-selector')).RegionSelector }))

/**
 * `lazy` expects a module with a default export, so the named export is wrapped in one.
 */
const UpdateButton = lazy(async () => ({
  default: (await import('./update-button')).SignInUpdateCheckButton,
}))

const BACKGROUNDS = [styles.towardsBottomRight, styles.towardsBottomLeft, styles.towardsTop]

interface LoginLayoutProps {
  /**
   * Has an effect only in the desktop app.
   */
  showUpdaterButton?: boolean
  children: ReactNode
}

/** The layout of the sign-in page and similar ones, such as the password reset and the PBX selection. */
export function LoginLayout({ showUpdaterButton = true, children }: LoginLayoutProps) {
  // The initializer keeps one background until the layout unmounts. A random 0.7 gives 2.1, so
  // index 2. The index can't reach 3, because `Math.random` stays below 1.
  const [background] = useState(() => BACKGROUNDS[Math.floor(Math.random() * BACKGROUNDS.length)])
  const version = useAppVersion()
  const { isUserLoggedIn } = useAuthentication()
  return (
    <AuthScreenFrame className={classNames(styles.frame, background)}>
      <div className={styles.top}>
        <ClockSkewBannerSlot />
        {isDesktopApp() && (
          <Suspense>
            <div className={styles.region}>
              {showUpdaterButton && <UpdateButton />}
              {!isUserLoggedIn && <RegionSelector />}
            </div>
          </Suspense>
        )}
      </div>
      <main className={styles.content}>{children}</main>
      <p className={styles.build}>
        <BuildChannelBadge />
        <span className={styles.version}>{`v${version}`.toLowerCase()}</span>
      </p>
    </AuthScreenFrame>
  )
}

/**
 * Calls the hook here, so that a change of the clock state renders only this slot again, not the
 * whole layout.
 */
function ClockSkewBannerSlot() {
  const { isClockSkewed } = useClockSkew()
  return isClockSkewed && <ClockSkewNotice />
}
