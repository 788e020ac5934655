import type { TFunction } from 'i18next'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import type { AgentStatus } from '@/telephony/agent-queue/user-agent-gateway'
import type { MenuItem } from '@/ui/menu/anchored-menu'

/** As a menu's `menuOptions`. */
export const QUEUE_STATUS_MENU = { width: '17.5rem' }

/** What an agent in this status may change to, or be changed to: each item's value is one for `changeAgentStatus`. */
export function listQueueStatuses(
  t: TFunction,
  current: string | undefined,
  /** Undefined until they are known: nobody is to think that there are none. */
  customStatuses: readonly AgentStatus[] | undefined,
): MenuItem<string>[] {
  const isOut = [QueueStatus.OutOfQueue, QueueStatus.DoNotDisturb, QueueStatus.Offline].some(
    status => status === current,
  )
  const listCustom = (availability: AgentStatus['availability'], section: string) =>
    (customStatuses ?? [])
      .filter(status => status.availability === availability && status.id !== current)
      .map(({ id, name }) => ({ value: id, content: name, section }))
  return [
    {
      value: QueueStatus.InQueue,
      content: t('queueStatusMenu.joinQueue'),
      hide: current === QueueStatus.InQueue,
    },
    { value: QueueStatus.Offline, content: t('queueStatusMenu.goOffline'), hide: isOut },
    ...listCustom('Online', t('queueStatusMenu.online')),
    ...listCustom('Away', t('queueStatusMenu.away')),
    {
      value: '',
      content: t('loadingSpinner.label'),
      clickDisabled: true,
      hide: customStatuses !== undefined,
    },
  ]
}
