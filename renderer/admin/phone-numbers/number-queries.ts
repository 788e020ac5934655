// Queries for phone numbers in the administration, and all changes to them.
import { queryOptions } from '@tanstack/react-query'
import { isForbiddenOrNotFoundError } from '@/core/cache/failures'
import { INTEGRATION_LISTS_KEY_PREFIX, PHONE_NUMBER_LISTS_KEY_PREFIX } from '@/core/cache/query-keys'
import { toE164PhoneNumber } from '@/core/formats/phone-numbers'
import type { ApiResponse } from '@/core/http/api-response'
import { createRecordOnce } from '@/core/http/create-once'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { changeRecord } from '@/core/records/changes'
import { getExtensionsKeyPrefix } from '@/core/records/extensions'
import { getPhoneNumberQueryKey, MAX_PHONE_NUMBER_PAGE_SIZE } from '@/core/records/phone-numbers'
import { fetchAllListPages, type ListQueryParams, type Page } from '@/core/service/pagination'
import type {
  ExtensionFieldOption,
  NewPhoneNumber,
  PhoneNumberBulkStatusResult,
  PhoneNumberChanges,
  PhoneNumberFilter,
  PhoneNumberFormOption,
  PhoneNumberRecord,
} from '@/core/service/phone-numbers'
import { getApiFamilies } from '@/core/session/use-api'

const OPTIONS_STALE_TIME_MS = 5 * 60_000

/** Types of extensions that cannot receive the calls of a number. */
const NON_DESTINATION_TYPES = ['ExtensionRingGroup', 'ExtensionCallQueue', 'ExtensionSystem']

/** Creates the query for a page of numbers. A page above the limit of the service takes several requests. */
export function paginatedPhoneNumbersQuery(pbxId: number, filter: PhoneNumberFilter, query: ListQueryParams) {
  return {
    queryKey: [...PHONE_NUMBER_LISTS_KEY_PREFIX, 'administration', pbxId, filter, query],
    queryFn: async ({ signal }: { signal: AbortSignal }): Promise<Page<PhoneNumberRecord>> => {
      const fetchPage = async (page: ListQueryParams) =>
        unwrapResponse(
          await getApiFamilies().phoneNumbers.list(
            { pbx_id: pbxId, ...query, ...page, ...filter },
            { signal },
          ),
        )
      if ((query.limit ?? 0) <= MAX_PHONE_NUMBER_PAGE_SIZE) return fetchPage({})
      const results = await fetchAllListPages(offset =>
        fetchPage({ limit: MAX_PHONE_NUMBER_PAGE_SIZE, offset }),
      )
      return { count: results.length, next: null, previous: null, results }
    },
  }
}

/** Creates the query for a number with its diagnostics, which other screens don't need. */
export function phoneNumberWithDiagnosticsQuery(numberId: number) {
  return queryOptions({
    queryKey: [...getPhoneNumberQueryKey(numberId), 'diagnostics'],
    queryFn: async ({ signal }) =>
      unwrapResponse(
        await getApiFamilies().phoneNumbers.getPhoneNumber(
          numberId,
          { includeDiagnostics: true },
          { signal },
        ),
      ),
  })
}

/** An option of a field, such as a status or a carrier. */
export interface LabeledOption {
  id: number
  name: string
}

export function phoneNumberStatusesQuery() {
  return optionsQuery(['phoneNumberStatuses'], signal =>
    getApiFamilies().phoneNumbers.getStatuses({}, { signal }),
  )
}

export function carriersQuery() {
  return optionsQuery(['phoneNumberProviders'], signal =>
    getApiFamilies().phoneNumbers.getProviders({}, { signal }),
  )
}

/** Creates the query for the fax machines that can be selected to send the faxes of a phone number. */
export function sendingFaxMachineOptionsQuery(pbxId: number) {
  return optionsQuery([...getExtensionsKeyPrefix(pbxId), 'faxMachinesOfNumbers'], signal =>
    getApiFamilies().phoneNumbers.getFaxMachines(pbxId, {}, { signal }),
  )
}

export function textRelayIntegrationsQuery(pbxId: number) {
  return optionsQuery([...INTEGRATION_LISTS_KEY_PREFIX, pbxId, 'relays'], signal =>
    getApiFamilies().phoneNumbers.getIntegrations(pbxId, {}, { signal }),
  )
}

export interface DestinationExtension {
  uuid: string
  name: string
  number: string
}

/** Creates the query for the extensions that can receive the calls of a number. */
export function destinationExtensionsQuery(pbxId: number) {
  return queryOptions({
    queryKey: [...getExtensionsKeyPrefix(pbxId), 'destinationsOfNumbers'],
    queryFn: async ({ signal }) => {
      const extensions = await unwrapOptions<ExtensionFieldOption>(
        getApiFamilies().phoneNumbers.getExtensions(pbxId, { signal }),
      )
      return extensions
        .filter(({ active, type }) => active !== false && !NON_DESTINATION_TYPES.includes(type ?? ''))
        .map(
          (extension): DestinationExtension => ({
            uuid: extension.uuid || String(extension.id),
            name: formatOption(extension),
            number: extension.number ?? '',
          }),
        )
    },
    staleTime: OPTIONS_STALE_TIME_MS,
  })
}

function optionsQuery(
  queryKey: readonly unknown[],
  fetchOptions: (signal: AbortSignal) => Promise<ApiResponse<Page<PhoneNumberFormOption>>>,
) {
  return queryOptions({
    queryKey,
    queryFn: async ({ signal }) =>
      (await unwrapOptions(fetchOptions(signal))).map(
        (entry): LabeledOption => ({ id: entry.id, name: formatOption(entry) }),
      ),
    staleTime: OPTIONS_STALE_TIME_MS,
  })
}

/** Resolves to an empty list if the user may not read it, or it doesn't exist. Rejects after any other failure. */
async function unwrapOptions<Entry>(request: Promise<ApiResponse<Page<Entry>>>): Promise<Entry[]> {
  const response = await request
  if (!response.ok && isForbiddenOrNotFoundError(response)) return []
  return unwrapResponse(response).results
}

function formatOption({ id, name, display, key }: PhoneNumberFormOption): string {
  return name || display || key || String(id)
}

/** Creates a number, unless an earlier attempt created it and only its response was lost. */
export function createPhoneNumberOnce(number: NewPhoneNumber) {
  const { phoneNumbers } = getApiFamilies()
  return createRecordOnce({
    key: ['phoneNumber', number],
    create: () => changeRecord('phoneNumber', phoneNumbers.createPhoneNumber(number)),
    findEqual: async () => {
      const { results } = unwrapResponse(
        await phoneNumbers.list({ pbx_id: number.pbx, search: number.number }),
      )
      return results.filter(
        record => toE164PhoneNumber(record.number ?? '') === toE164PhoneNumber(number.number),
      )
    },
  })
}

/**
 * Updates a number. The service requires the whole record, so the record is fetched again first: a colleague may have
 * changed other fields since it was loaded.
 */
export async function refetchAndUpdatePhoneNumber(
  id: number,
  apply: (current: PhoneNumberRecord) => PhoneNumberChanges,
) {
  const { phoneNumbers } = getApiFamilies()
  const current = unwrapResponse(await phoneNumbers.getPhoneNumber(id))
  return changeRecord('phoneNumber', phoneNumbers.updatePhoneNumber(id, apply(current)))
}

export function deletePhoneNumberRecord(id: number) {
  return changeRecord('phoneNumber', getApiFamilies().phoneNumbers.deletePhoneNumber(id))
}

export function restoreDeletedPhoneNumber(id: number) {
  return changeRecord('phoneNumber', getApiFamilies().phoneNumbers.restore(id))
}

/** Saves a number without changes, so that the service repeats the actions that follow a save. */
export function resavePhoneNumber(id: number) {
  return changeRecord('phoneNumber', getApiFamilies().phoneNumbers.noopSave(id))
}

/**
 * Changes the status of several numbers. Resolves to the success count and the errors, also if an error response
 * contains them. Rejects after any other failure.
 */
export function bulkUpdatePhoneNumberStatus(
  ids: number[],
  statusId: number,
): Promise<PhoneNumberBulkStatusResult> {
  const request = getApiFamilies().phoneNumbers.bulkUpdateStatus({
    phone_number_ids: ids,
    status_id: statusId,
  })
  return changeRecord(
    'phoneNumber',
    request.then(response =>
      isBulkResult(response.data) ? { ok: true, status: response.status, data: response.data } : response,
    ),
  )
}

function isBulkResult(body: unknown): body is PhoneNumberBulkStatusResult {
  return typeof body === 'object' && body !== null && 'success_count' in body
}
