import { useEffect, useState } from 'react'
import { getBridge } from '@/core/platform/platform'
import { AutoColorBadge } from '@/ui/badge/auto-color-badge'

/** Shows the release channel that the desktop app was built for, except for production and development builds. */
export function BuildChannelBadge() {
  const [channel, setChannel] = useState('')
  useEffect(() => {
    getBridge()
      ?.channels.getBuildEnv()
      .then(setChannel, () => {})
  }, [])
  return channel && !['prod', 'dev'].includes(channel) && <AutoColorBadge label={channel.toLowerCase()} />
}
