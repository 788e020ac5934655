import { useEffect, useState } from 'react'
import { getShellBridge } from '@/core/platform/platform'
import { AutoColorBadge } from '@/ui/badge/auto-color-badge'

/** Shows the release channel that the desktop app was built for, except for production and development builds. */
export function BuildChannelBadge() {
  const [channel, setChannel] = useState('')
  useEffect(() => {
    getShellBridge()
      ?.channels.getBuildEnv()
      .then(setChannel, () => {})
  }, [])
  return channel && !['prod', 'dev'].includes(channel) && <AutoColorBadge label={channel.toLowerCase()} />
}
