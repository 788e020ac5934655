import type { TFunction } from 'i18next'
import { QueueStatus, type TimedAgentStatus } from '@/telephony/agent-queue/queue-status'
import { StatusDotColor } from '@/ui/badge/status-dot'

interface QueueStatusLabel {
  title: string
  subtitle?: string
  dot?: StatusDotColor
  variant: 'in-queue' | 'out' | 'disturb' | 'online' | 'away'
}

/** Returns the texts and the color variant of the user's status. */
export function getQueueStatusDisplay({ current, custom }: TimedAgentStatus, t: TFunction): QueueStatusLabel {
  if (custom?.availability === 'Online') {
    const subtitle = t('queueControlButton.online')
    return { title: custom.name, subtitle, dot: StatusDotColor.Blue, variant: 'online' }
  }
  if (custom) return { title: custom.name, subtitle: t('queueControlButton.offline'), variant: 'away' }
  switch (current) {
    case QueueStatus.InQueue:
      return { title: t('queueControlButton.inQueue'), dot: StatusDotColor.Green, variant: 'in-queue' }
    case QueueStatus.DoNotDisturb:
      return { title: t('queueControlButton.doNotDisturb'), dot: StatusDotColor.Red, variant: 'disturb' }
    case QueueStatus.Offline:
      return { title: t('queueControlButton.offline'), variant: 'out' }
    // The status is not known yet. "Out of queue" could be wrong.
    case undefined:
      return { title: t('statusPanel.overallUnknown'), variant: 'out' }
    default:
      return { title: t('queueControlButton.outOfQueue'), variant: 'out' }
  }
}
