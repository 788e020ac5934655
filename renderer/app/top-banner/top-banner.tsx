import { useAtomValue } from 'jotai'
import { isDesktopApp } from '@/core/platform/platform'
import { isAgentModeAtom } from '@/core/settings/agent-mode'
import { usePartnerLogo } from '@/ui/branding/use-partner-branding'
import { PbxHeaderSwitcher } from '../pbx-switching/pbx-header-switcher'
import { StatusPageButton } from '../status/status-page-button'
import { AccountButton } from './account-button'
import { ActionsButton } from './actions-button'
import { ApiEnvironmentBadge } from './api-environment-badge'
import { ChannelBadge } from './channel-badge'
import { DoNotDisturbButton } from './do-not-disturb-button'
import { QueueStatusButton } from './queue-status-button'
import styles from './top-banner.module.css'

/** The bar above the navigation and the page. */
export function TopBanner() {
  const Logo = usePartnerLogo()
  const isAgentMode = useAtomValue(isAgentModeAtom)
  return (
    <header className={styles.banner}>
      <Logo className={styles.logo} />
      {isDesktopApp() && <ChannelBadge />}
      <ApiEnvironmentBadge />
      <div className={styles.controls}>
        <PbxHeaderSwitcher />
        <ActionsButton />
        {isAgentMode ? <QueueStatusButton /> : <DoNotDisturbButton />}
        <StatusPageButton />
        <AccountButton />
      </div>
    </header>
  )
}
