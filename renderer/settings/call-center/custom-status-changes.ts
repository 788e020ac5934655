// The statuses that a PBX's agents choose from, as its administrators change them.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { isGone } from '@/core/cache/failures'
import { createOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { showSuccessToast } from '@/core/page/toasts'
import { invalidateRecords } from '@/core/records/changes'
import type { Pbx } from '@/core/service/pbxes'
import {
  type AgentStatus,
  fetchAllPages,
  getUserAgentGateway,
} from '@/telephony/agent-queue/user-agent-gateway'

export type CustomStatusDraft = Omit<AgentStatus, 'id'>

interface CustomStatusSave {
  draft: CustomStatusDraft
  /** All that is sent of a status that there is: a colleague may have changed the rest. */
  changes: Partial<CustomStatusDraft>
}

/** Without an id it is a new one. */
export function useSaveCustomStatus(pbx: Pbx, id: string | undefined) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async ({ draft, changes }: CustomStatusSave) => {
      if (id) unwrapResponse(await getUserAgentGateway().patchAgentStatus(pbx.uuid, id, changes))
      else await createStatus(pbx, draft)
    },
    onSuccess: () => {
      const message = t(id ? 'customStatusModal.toast.editSuccess' : 'customStatusModal.toast.createSuccess')
      showSuccessToast({ message })
    },
    onSettled: () => void invalidateRecords('customStatus'),
  })
}

function createStatus(pbx: Pbx, draft: CustomStatusDraft) {
  const { createAgentStatus, listAgentStatuses } = getUserAgentGateway()
  return createOnce({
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
      const answer = await getUserAgentGateway().deleteAgentStatus(pbx.uuid, id)
      // Gone already, by a colleague's hand: that is what was wanted.
      if (!isGone(answer)) unwrapResponse(answer)
    },
    onSuccess: () => showSuccessToast({ message: t('callCenterSettings.toast.deleteStatusSuccess') }),
    onSettled: () => void invalidateRecords('customStatus'),
  })
}
