import type { QueryKey } from '@tanstack/react-query'
import { appToaster } from '@/core/announcements/toasts'
import { queryClient } from '@/core/cache/query-client'
import { invalidateRecords } from '@/core/records/changes'
import { findOrFetchPbxLine } from '@/core/records/extensions'
import type { Pbx } from '@/core/service/pbxes'
import { appI18n } from '@/core/texts/app-i18n'
import { showQueueStatusErrorDialog } from '@/people/agent-queue/queue-status-error-dialog'
import { type AgentStatusChangeOptions, changeAgentStatus } from '@/telephony/agent-queue/change-agent'
import { getAgentEventLogsKeyPrefix } from '../event-log/event-log-query'
import { getLiveQueuesKeyPrefix } from '../queue-dashboard/queue-queries'

const TOAST_ID = 'CallQueue_StatusUpdated'
const TOAST_MS = 4_000
/** The gateway's lists include a change only after a moment. */
const REFETCH_DELAY_MS = 750

/** Changes the status of an agent for a supervisor, and shows the result in a toast. */
export async function changeAgentStatusAsSupervisor(
  pbx: Pbx,
  lineUuid: string,
  status: string,
  options?: AgentStatusChangeOptions,
): Promise<void> {
  try {
    const extension = await findOrFetchPbxLine(pbx.id, lineUuid)
    if (!extension) throw new Error('Unable to resolve extension for agent')
    if (!(await changeAgentStatus({ pbx, extension }, status, options))) return
  } catch (failure) {
    showQueueStatusErrorDialog(failure)
    return
  }
  // Replaces the previous toast, so that changing a whole team shows only one.
  appToaster.dismiss(TOAST_ID)
  appToaster.create({
    id: TOAST_ID,
    type: 'success',
    title: appI18n.t('queueToasts.agentStatusUpdated'),
    duration: TOAST_MS,
  })
  invalidateAgentQueries(pbx.id)
}

function invalidateAgentQueries(pbxId: number): void {
  const invalidate = (queryKey: QueryKey) => void queryClient.invalidateQueries({ queryKey })
  invalidate(getLiveQueuesKeyPrefix(pbxId))
  setTimeout(() => {
    void invalidateRecords('agent')
    invalidate(getAgentEventLogsKeyPrefix(pbxId))
  }, REFETCH_DELAY_MS)
}
