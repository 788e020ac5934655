import { useEffect, useState } from 'react'
import { getBridge } from '@/core/platform/platform'
import { AutoColorBadge } from '@/ui/badge/auto-color-badge'

/** Names the channel that a desktop app was built for, unless everybody or every developer has it. */
export function BuildChannelBadge() {
  const [channel, setChannel] = useState('')
  useEffect(() => {
    getBridge()
      ?.channels.getBuildEnv()
      .then(setChannel, () => {})
  }, [])
  return channel && !['prod', 'dev'].includes(channel) && <AutoColorBadge label={channel.toLowerCase()} />
}
