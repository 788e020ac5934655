import type { TFunction } from 'i18next'
import type { AgentStatus } from '@/telephony/agent-queue/call-center-agent-api'
import { QueueStatus } from '@/telephony/agent-queue/queue-status'
import type { MenuItemDefinition } from '@/ui/menu/anchored-menu'

/** The `menuOptions` for menus with the items of `getQueueStatusMenuItems`. */
export const QUEUE_STATUS_MENU_SIZE = { width: '17.5rem' }

/**
 * Returns menu items for the statuses to which an agent can change. The value of each item is for
 * `changeAgentStatus`.
 */
export function getQueueStatusMenuItems(
  t: TFunction,
  current: string | undefined,
  /** Undefined until they have loaded or failed to load. The menu shows "Loading" meanwhile. */
  customStatuses: readonly AgentStatus[] | undefined,
): MenuItemDefinition<string>[] {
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
