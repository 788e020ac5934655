// The statuses that a PBX's agents choose from, as its administrators change them.
import { useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { queryClient } from '@/core/cache/query-client'
import { takeAnswer } from '@/core/http/take-answer'
import { showSuccessToast } from '@/core/page/toasts'
import type { Pbx } from '@/core/service/pbxes'
import { keyOfCustomStatuses } from '@/telephony/agent-queue/agents-queries'
import { type AgentStatus, getUserAgentGateway } from '@/telephony/agent-queue/user-agent-gateway'

/** Without an id it is a new one. */
export type CustomStatusDraft = Omit<AgentStatus, 'id'> & { id?: string | undefined }

export function useSaveCustomStatus(pbx: Pbx) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async ({ id, ...input }: CustomStatusDraft) => {
      const { createAgentStatus, patchAgentStatus } = getUserAgentGateway()
      takeAnswer(await (id ? patchAgentStatus(pbx.uuid, id, input) : createAgentStatus(pbx.uuid, input)))
    },
    onSuccess: (_answer, { id }) => {
      const message = t(id ? 'customStatusModal.toast.editSuccess' : 'customStatusModal.toast.createSuccess')
      showSuccessToast({ message })
    },
    onSettled: () => refreshStatuses(pbx),
  })
}

export function useDeleteCustomStatus(pbx: Pbx) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async (id: string) => takeAnswer(await getUserAgentGateway().deleteAgentStatus(pbx.uuid, id)),
    onSuccess: () => showSuccessToast({ message: t('callCenterSettings.toast.deleteStatusSuccess') }),
    onSettled: () => refreshStatuses(pbx),
  })
}

function refreshStatuses(pbx: Pbx): void {
  void queryClient.invalidateQueries({ queryKey: keyOfCustomStatuses(pbx.id) })
}
