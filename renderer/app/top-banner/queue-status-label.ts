import type { TFunction } from 'i18next'
import { type AgentState, QueueStatus } from '@/telephony/agent-queue/queue-status'
import { StatusDotColor } from '@/ui/badge/status-dot'

interface QueueStatusLabel {
  title: string
  subtitle?: string
  dot?: StatusDotColor
  look: 'in-queue' | 'out' | 'disturb' | 'online' | 'away'
}

/** Returns the texts and the look of the user's status. */
export function getQueueStatusLabel({ current, custom }: AgentState, t: TFunction): QueueStatusLabel {
  if (custom?.availability === 'Online') {
    const subtitle = t('queueControlButton.online')
    return { title: custom.name, subtitle, dot: StatusDotColor.Blue, look: 'online' }
  }
  if (custom) return { title: custom.name, subtitle: t('queueControlButton.offline'), look: 'away' }
  switch (current) {
    case QueueStatus.InQueue:
      return { title: t('queueControlButton.inQueue'), dot: StatusDotColor.Green, look: 'in-queue' }
    case QueueStatus.DoNotDisturb:
      return { title: t('queueControlButton.doNotDisturb'), dot: StatusDotColor.Red, look: 'disturb' }
    case QueueStatus.Offline:
      return { title: t('queueControlButton.offline'), look: 'out' }
    // The status is unknown, and the user may be in the queue.
    case undefined:
      return { title: t('statusPanel.overallUnknown'), look: 'out' }
    default:
      return { title: t('queueControlButton.outOfQueue'), look: 'out' }
  }
}
