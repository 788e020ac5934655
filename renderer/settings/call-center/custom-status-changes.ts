// Mutations for the custom agent statuses of a PBX.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showSuccessToast } from '@/core/announcements/toasts'
import { isNotFoundError } from '@/core/cache/failures'
import { createRecordOnce } from '@/core/http/create-once'
import { matchesSentValues, sendChangeAndRetryIfLost } from '@/core/http/retry-lost-request'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import type { Pbx } from '@/core/service/pbxes'
import {
  type AgentStatus,
  fetchAllPages,
  getCallCenterAgentApi,
} from '@/telephony/agent-queue/call-center-agent-api'

export type CustomStatusDraft = Omit<AgentStatus, 'id'>

interface CustomStatusSave {
  draft: CustomStatusDraft
  /** The only fields that are sent for an existing status, since a colleague may have changed the others. */
  changes: Partial<CustomStatusDraft>
}

/** Creates a new status if the id is undefined. */
export function useSaveCustomStatus(pbx: Pbx, id: string | undefined) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async ({ draft, changes }: CustomStatusSave) => {
      if (id) await changeStatus(pbx, id, changes)
      else await createStatus(pbx, draft)
    },
    onSuccess: () => {
      const message = t(id ? 'customStatusModal.toast.editSuccess' : 'customStatusModal.toast.createSuccess')
      showSuccessToast({ message })
    },
    onSettled: () => void invalidateRecords('customStatus'),
  })
}

async function changeStatus(pbx: Pbx, id: string, changes: Partial<CustomStatusDraft>): Promise<void> {
  const { listAgentStatuses, patchAgentStatus } = getCallCenterAgentApi()
  const response = await sendChangeAndRetryIfLost(
    () => patchAgentStatus(pbx.uuid, id, changes),
    async () => {
      const statuses = await fetchAllPages(query => listAgentStatuses(pbx.uuid, query))
      return statuses.find(status => String(status.id) === id && matchesSentValues(status, changes))
    },
  )
  unwrapResponse(response)
}

function createStatus(pbx: Pbx, draft: CustomStatusDraft) {
  const { createAgentStatus, listAgentStatuses } = getCallCenterAgentApi()
  return createRecordOnce({
    key: ['agentStatus', pbx.id, draft],
    create: async () => unwrapResponse(await createAgentStatus(pbx.uuid, draft)),
    findEqual: async () => {
      const statuses = await fetchAllPages(query => listAgentStatuses(pbx.uuid, query))
      return statuses.filter(({ name }) => name === draft.name)
    },
  })
}

export function useDeleteCustomStatus(pbx: Pbx) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async (id: string) => {
      const response = await getCallCenterAgentApi().deleteAgentStatus(pbx.uuid, id)
      // If the status is not found, a colleague has already deleted it.
      if (!isNotFoundError(response)) unwrapResponse(response)
    },
    onSuccess: () => showSuccessToast({ message: t('callCenterSettings.toast.deleteStatusSuccess') }),
    onSettled: () => void invalidateRecords('customStatus'),
  })
}
