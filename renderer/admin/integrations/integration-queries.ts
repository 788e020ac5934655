// Queries for the integrations of a PBX, and requests that change them.
import { queryOptions } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { INTEGRATION_DETAILS_KEY_PREFIX, INTEGRATION_LISTS_KEY_PREFIX } from '@/core/cache/query-keys'
import { updateCachedRecord } from '@/core/cache/saved-record'
import type { ApiResponse } from '@/core/http/api-response'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import type { Integration, IntegrationChanges, WorkstationChanges } from '@/core/service/integrations'
import { getApiFamilies } from '@/core/session/use-api'
import { applySelectionChanges, type SelectionChanges } from '@/ui/fields/selection-changes'

export function integrationsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...INTEGRATION_LISTS_KEY_PREFIX, pbxId, 'list'],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().webhooks.getIntegrations({ pbx_id: pbxId }, { signal })).results,
  })
}

export function integrationQuery(pbxId: number, id: number) {
  return queryOptions({
    queryKey: [...INTEGRATION_DETAILS_KEY_PREFIX, pbxId, id],
    queryFn: async ({ signal }) =>
      unwrapResponse(await getApiFamilies().webhooks.getIntegration(id, { pbx_id: pbxId }, { signal })),
  })
}

/** Updates the cache before the service responds, and restores it if the request fails. */
export function setIntegrationActive(pbxId: number, id: number, active: boolean): Promise<void> {
  return updateOptimistically(
    pbxId,
    id,
    () => getApiFamilies().webhooks.updateIntegration(id, { pbx_id: pbxId, active }),
    integration => ({ ...integration, activation: { is_active: active } }),
  )
}

export function setWorkstationActive(
  pbxId: number,
  id: number,
  extensionId: number,
  active: boolean,
): Promise<void> {
  return updateOptimistically(
    pbxId,
    id,
    () => getApiFamilies().webhooks.updateWorkstation(id, extensionId, { pbx_id: pbxId, active }),
    integration => changeWorkstation(integration, extensionId, { active }),
  )
}

export async function saveIntegrationChanges(
  pbxId: number,
  id: number,
  { callback_url, event_selectors, ...others }: IntegrationChanges,
): Promise<void> {
  const sentFields = { ...others, ...(callback_url !== undefined && { callback_url }) }
  const body = { pbx_id: pbxId, ...sentFields, ...(event_selectors && { event_selectors }) }
  unwrapResponse(await getApiFamilies().webhooks.updateIntegration(id, body))
  await updateCachedRecord(integrationQuery(pbxId, id).queryKey, {
    ...others,
    is_configured: true,
    ...(callback_url !== undefined && { callback_url_v2: callback_url }),
    ...(event_selectors && { selected_events: event_selectors }),
  })
  void invalidateRecords('integration')
}

interface WebhookChanges extends Pick<IntegrationChanges, 'remote_id' | 'callback_url'> {
  /** The events that the user selected or deselected. */
  eventChanges?: SelectionChanges<string>
}

/** Sends all webhook settings. Unchanged ones are fetched first, as another administrator may have edited them. */
export async function saveWebhookSettings(
  pbxId: number,
  id: number,
  { eventChanges = new Map(), ...changes }: WebhookChanges,
): Promise<void> {
  const current = unwrapResponse(await getApiFamilies().webhooks.getIntegration(id, { pbx_id: pbxId }))
  await saveIntegrationChanges(pbxId, id, {
    remote_id: current.remote_id ?? '',
    callback_url: current.callback_url_v2 ?? '',
    event_selectors: applySelectionChanges(current.selected_events ?? [], eventChanges),
    ...changes,
  })
}

export async function saveWorkstationAddress(
  pbxId: number,
  id: number,
  extensionId: number,
  remote_user: string,
): Promise<void> {
  const { webhooks } = getApiFamilies()
  unwrapResponse(await webhooks.updateWorkstation(id, extensionId, { pbx_id: pbxId, remote_user }))
  const { queryKey } = integrationQuery(pbxId, id)
  const integration = queryClient.getQueryData(queryKey)
  if (integration)
    await updateCachedRecord(queryKey, changeWorkstation(integration, extensionId, { remote_user }))
}

async function updateOptimistically(
  pbxId: number,
  id: number,
  send: () => Promise<ApiResponse<unknown>>,
  change: (integration: Integration) => Integration,
): Promise<void> {
  const { queryKey } = integrationQuery(pbxId, id)
  // A pending response would overwrite the change.
  await queryClient.cancelQueries({ queryKey })
  const previous = queryClient.getQueryData(queryKey)
  queryClient.setQueryData(queryKey, integration => integration && change(integration))
  try {
    unwrapResponse(await send())
  } catch (failure) {
    queryClient.setQueryData(queryKey, previous)
    throw failure
  } finally {
    void invalidateRecords('integration')
  }
}

function changeWorkstation(
  integration: Integration,
  extensionId: number,
  changes: WorkstationChanges,
): Integration {
  const extensions = integration.extensions?.map(entry =>
    entry.ext_id === extensionId ? { ...entry, ...changes } : entry,
  )
  return { ...integration, ...(extensions && { extensions }) }
}
