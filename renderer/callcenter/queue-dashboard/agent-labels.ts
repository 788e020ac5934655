// Formats the status and times of agents for the queue dashboard.
import { createDateFormatter } from '@/core/formats/date-formatter'
import type { QueueAgent } from '@/core/service/queues'
import { appI18n } from '@/core/texts/app-i18n'
import type { AccentColorName } from '@/ui/theme/themes'

const STATES: Record<string, string> = {
  idle: 'Ready',
  waiting: 'Ready',
  receiving: 'Ringing',
  in_a_queue_call: 'On Call',
}

const TEXTS = {
  Ready: 'queueDashboard.status.ready',
  'On Call': 'queueDashboard.status.onCall',
  Ringing: 'queueDashboard.status.ringing',
  Available: 'queueDashboard.status.available',
  Break: 'queueDashboard.status.break',
  Offline: 'queueDashboard.agentRow.offline',
} as const

const COLORS: Record<string, AccentColorName> = {
  Ready: 'green',
  Available: 'green',
  'On Call': 'purple',
  'On Call - Inbound': 'purple',
  'On Call - Outbound': 'purple',
  'Project Work': 'purple',
  Ringing: 'orange',
  'Wrap-Up': 'orange',
  Break: 'orange',
}

/** Returns the label and color for an agent in the queue. The service may send a label of its own. */
export function getQueueAgentStatusDisplay({ _customDisplayStatus, state, status }: QueueAgent) {
  const isFree = status === 'available' && state === 'idle'
  const derived = status === 'on_break' ? 'Break' : isFree ? 'Available' : (STATES[state] ?? '')
  const shown = _customDisplayStatus || derived
  return {
    label: hasTranslation(shown) ? appI18n.t(TEXTS[shown]) : shown,
    colorPalette: COLORS[shown] ?? 'gray',
  }
}

function hasTranslation(status: string): status is keyof typeof TEXTS {
  return Object.hasOwn(TEXTS, status)
}

/** Formats as 1 hr, 2 min, 5 sec or 0 min, 45 sec. */
export function formatTalkTime(seconds = 0): string {
  const wholeSeconds = Math.max(0, Math.floor(seconds) || 0)
  const hours = Math.floor(wholeSeconds / 3600)
  const rest = `${Math.floor(wholeSeconds / 60) % 60} min, ${wholeSeconds % 60} sec`
  return hours > 0 ? `${hours} hr, ${rest}` : rest
}

/** Formats a time in seconds since 1970. 0 and `null` mean never. */
export function formatQueueAgentTimestamp(seconds: number | null = 0): string {
  if (!seconds) return '-'
  const format = createDateFormatter(appI18n.language, {
    month: 'short',
    day: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
    hour12: true,
  })
  return format.format(seconds * 1000)
}
