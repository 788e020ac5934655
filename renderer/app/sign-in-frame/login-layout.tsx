import { type ReactNode, useState } from 'react'
import { classNames } from '@/ui/theme/class-names'
import { ClockSkewNotice } from '../clock-skew/clock-skew-notice'
import { useClockSkew } from '../clock-skew/use-clock-skew'
import { AuthScreenFrame } from './auth-screen-frame'
import styles from './login-layout.module.css'
import { useAppVersion } from './use-app-version'

const BACKGROUNDS = [styles.towardsBottomRight, styles.towardsBottomLeft, styles.towardsTop]

/** The frame of every page that a signed-out user sees. */
export function LoginLayout({ children }: { children: ReactNode }) {
  const [background] = useState(() => BACKGROUNDS[Math.floor(Math.random() * BACKGROUNDS.length)])
  const version = useAppVersion()
  return (
    <AuthScreenFrame className={classNames(styles.frame, background)}>
      <ClockSkewBannerSlot />
      <main className={styles.content}>{children}</main>
      <p className={styles.version}>{`v${version}`.toLowerCase()}</p>
    </AuthScreenFrame>
  )
}

function ClockSkewBannerSlot() {
  const { isClockSkewed } = useClockSkew()
  return isClockSkewed && <ClockSkewNotice />
}
