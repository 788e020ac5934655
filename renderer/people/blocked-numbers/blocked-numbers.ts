// The numbers from which a PBX accepts no calls, texts or faxes. Every row that shows a number reads this list, so it
// is fetched only once a day and its cached copy is updated after each change.
import { type MutationOptions, queryOptions, useIsMutating, useQuery } from '@tanstack/react-query'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { announce } from '@/core/announcements/announcer'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { queryClient, waitForPendingQueries } from '@/core/cache/query-client'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { watchLocalStorageInOtherTabs, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { appI18n } from '@/core/texts/app-i18n'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import {
  type BlockedNumberEntry,
  findBlockedNumberEntry,
  isBlockableNumber,
  normalizeBlockedNumber,
} from './blocked-number'

const BLOCKED_NUMBERS_KEY = 'blockedNumbers'
const DAY_MS = 24 * 60 * 60_000
const NOT_FOUND = 404
const BLOCK_MUTATION = 'blockNumber'
const UNBLOCK_MUTATION = 'unblockNumber'
/** How many outdated IDs are tried before unblocking a number fails. */
const MAX_UNBLOCK_ATTEMPTS = 3

const logger = new Logger('BlockedNumbers')

function blockedNumbersQuery(pbxId: number) {
  return queryOptions({
    queryKey: [BLOCKED_NUMBERS_KEY, pbxId],
    queryFn: async ({ signal }): Promise<BlockedNumberEntry[]> => {
      const { results } = unwrapResponse(
        await getApiFamilies().blockedNumbers.getBlockedNumbers(pbxId, { signal }),
      )
      // An entry without a number blocks nothing.
      return results.flatMap(({ id, phone_number }) => {
        const phoneNumber = normalizeBlockedNumber(phone_number?.number)
        return phoneNumber ? [{ id, phoneNumber }] : []
      })
    },
    enabled: pbxId !== 0,
    staleTime: DAY_MS,
    gcTime: DAY_MS,
    retry: 1,
  })
}

interface BlockedNumbersOptions {
  /** Always refetches the list. For the page that shows the list itself. */
  forceRefresh?: boolean
}

/** Returns the query for the blocked numbers of the current PBX, the newest last. */
export function useBlockedNumbers({ forceRefresh = false }: BlockedNumbersOptions = {}) {
  const pbxId = useUserSession(session => session.pbxId) ?? 0
  return useQuery({ ...blockedNumbersQuery(pbxId), staleTime: forceRefresh ? 0 : DAY_MS })
}

/**
 * Blocks a number on the current PBX. This is a plain function instead of a hook, so that menus in long lists don't
 * need a subscription per row.
 */
export function blockNumber(number: string): void {
  const pbxId = getCurrentPbxId() ?? 0
  runMutation({
    mutationKey: [BLOCK_MUTATION],
    mutationFn: () => block(pbxId, number),
    onMutate: () => telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.BlockNumber),
    onError: failure =>
      showApiErrorToast(failure, {
        title: appI18n.t('confirmBlockNumberModal.toastBlockError', getNumberTextOptions(number)),
        defaultDescription: '',
      }),
  })
}

export function blockNumberWithConfirmation(number: string): void {
  openConfirmationDialog({
    getTexts: t => ({
      title: t('confirmBlockNumberModal.title', getNumberTextOptions(number)),
      message: t('confirmBlockNumberModal.message'),
      confirmText: t('confirmBlockNumberModal.confirmText'),
      cancelText: t('confirmBlockNumberModal.cancelText'),
    }),
    isDestructive: true,
    onConfirm: () => blockNumber(number),
  })
}

export function unblockNumber(entry: BlockedNumberEntry): void {
  const pbxId = getCurrentPbxId() ?? 0
  const number = formatPhoneNumberLocal(entry.phoneNumber)
  runMutation({
    mutationKey: [UNBLOCK_MUTATION],
    mutationFn: () => unblock(pbxId, entry),
    onMutate: () => telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.UnblockNumber),
    onSuccess: () => {
      logger.info(`Unblocked ${number} true`)
      announce(appI18n.t('blockedNumbers.numberUnblocked', getNumberTextOptions(entry.phoneNumber)))
    },
    onError: error => {
      logger.error(`Failed to unblock number ${number}`, error)
      showApiErrorToast(error, {
        title: appI18n.t(
          'confirmBlockNumberModal.toastUnblockError',
          getNumberTextOptions(entry.phoneNumber),
        ),
        defaultDescription: '',
      })
    },
  })
}

function runMutation(options: MutationOptions): void {
  const mutation = queryClient.getMutationCache().build(queryClient, { retry: 1, ...options })
  mutation.execute(undefined).catch(noop)
}

/** Returns whether any number is being blocked. Unblocking doesn't count. */
export function useIsAnyNumberBeingBlocked(): boolean {
  return useIsMutating({ mutationKey: [BLOCK_MUTATION] }) > 0
}

/** Returns whether a number is blocked, and the functions to block and unblock it. */
export function useBlockNumberToggle(number: string | null | undefined) {
  const { data: blocked } = useBlockedNumbers()
  const entry = findBlockedNumberEntry(blocked, number)
  return {
    isNumberBlocked: entry !== undefined,
    canBlockNumber: isBlockableNumber(number),
    isBlocking: useIsAnyNumberBeingBlocked(),
    isUnblocking: useIsMutating({ mutationKey: [UNBLOCK_MUTATION] }) > 0,
    blockNumberWithConfirmation: () => number && blockNumberWithConfirmation(number),
    unblockNumber: () => entry && unblockNumber(entry),
  }
}

async function block(pbxId: number, number: string): Promise<void> {
  const response = await getApiFamilies().blockedNumbers.blockNumber(pbxId, normalizeBlockedNumber(number))
  if (response.ok && response.data) {
    const entry = { id: response.data.id, phoneNumber: normalizeBlockedNumber(response.data.phone_number) }
    await updateCachedList(pbxId, list => [...list.filter(({ id }) => id !== entry.id), entry])
    return
  }
  if (!response.ok && response.problem !== 'CLIENT_ERROR') throw response
  // The request is also rejected if a colleague has already blocked the number. Only the list shows whether that is
  // the reason.
  const list = await queryClient.fetchQuery({ ...blockedNumbersQuery(pbxId), staleTime: 0 })
  if (!findBlockedNumberEntry(list, number)) throw response
  notifyOtherWindows()
}

/**
 * Unblocks a number. Its ID is different if a colleague has unblocked and blocked it again, so a 404 response leads
 * to another attempt with the current ID.
 */
async function unblock(pbxId: number, entry: BlockedNumberEntry): Promise<void> {
  const query = blockedNumbersQuery(pbxId)
  let current: BlockedNumberEntry | undefined = entry
  for (let attempt = 0; current && attempt < MAX_UNBLOCK_ATTEMPTS; attempt++) {
    const { id }: BlockedNumberEntry = current
    const response = await getApiFamilies().blockedNumbers.unblockNumber(id)
    if (response.ok) {
      await updateCachedList(pbxId, list => list.filter(other => other.id !== id))
      return
    }
    if (response.status !== NOT_FOUND) throw response
    logger.info('Reloading blocked numbers, got 404 for a known blocked number id')
    const list = await queryClient.fetchQuery({ ...query, staleTime: 0 })
    current = findBlockedNumberEntry(list, entry.phoneNumber)
  }
  if (current) throw new Error('The number is still blocked.')
}

async function updateCachedList(
  pbxId: number,
  update: (list: BlockedNumberEntry[]) => BlockedNumberEntry[],
): Promise<void> {
  const { queryKey } = blockedNumbersQuery(pbxId)
  // A pending response may be older than this change.
  await waitForPendingQueries(queryKey)
  const list = queryClient.getQueryData(queryKey)
  if (list) queryClient.setQueryData(queryKey, update(list))
  // There is no list to update if loading it failed before, so it is refetched.
  else void queryClient.invalidateQueries({ queryKey })
  notifyOtherWindows()
}

// Each window has its own cache. Writing to the storage makes the other windows refetch the list.
function notifyOtherWindows(): void {
  writeLocalStorageValue(StorageKey.BlockedNumbers, Date.now())
}

watchLocalStorageInOtherTabs(StorageKey.BlockedNumbers, () => {
  void queryClient.invalidateQueries({ queryKey: [BLOCKED_NUMBERS_KEY] })
})

function getNumberTextOptions(number: string) {
  return { replace: { formattedPhoneNumber: formatPhoneNumberLocal(normalizeBlockedNumber(number)) } }
}
