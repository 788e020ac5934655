import { useNavigate } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import { useUserSession } from '@/core/session/use-user-session'
import {
  formatReleaseChannelName,
  useAvailableReleaseChannels,
  useBuildChannelAndUpdateChannel,
} from '@/core/updates/release-channels'
import { AutoColorBadge } from '@/ui/badge/auto-color-badge'
import styles from './channel-badge.module.css'

/** Shows the release channel that the app was built for, except for production and development builds. */
export function ChannelBadge() {
  const navigate = useNavigate()
  const isInternal = useUserSession(session => session.isInternalUser)
  const { channels } = useAvailableReleaseChannels()
  const name = useBuildChannelAndUpdateChannel()?.buildChannel
  if (!name || name === 'prod' || name === 'dev') return null
  const badge = (
    <AutoColorBadge
      label={formatReleaseChannelName(name, channels).toLowerCase()}
      colorKey={name}
      className={styles.badge}
    />
  )
  if (!isInternal) return badge
  return (
    <button type="button" onClick={() => navigate(`${AppRoute.SETTINGS}/updates`)}>
      {badge}
    </button>
  )
}
