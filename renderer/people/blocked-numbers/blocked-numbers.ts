// The numbers from which a PBX accepts no calls, texts or faxes. Every row that shows a number reads this list, so it
// is fetched only once a day and its cached copy is updated after each change.
import { type MutationOptions, queryOptions, useIsMutating, useQuery } from '@tanstack/react-query'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { announce } from '@/core/announcements/announcer'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { queryClient, waitForPendingResponses } from '@/core/cache/query-client'
import { formatPhoneNumberLocal } from '@/core/formats/phone-numbers'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import { noop } from '@/core/page/noop'
import { getApiFamilies } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { watchLocalStorage, writeLocalStorageValue } from '@/core/storage/local-storage'
import { StorageKey } from '@/core/storage/storage-keys'
import { appI18n } from '@/core/texts/app-i18n'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import {
  type BlockedNumberEntry,
  findBlockedNumberEntry,
  isBlockableNumber,
  normalizeBlockedNumber,
} from './blocked-number'

const LISTS = 'blockedNumbers'
const DAY_MS = 24 * 60 * 60_000
const NOT_FOUND = 404
const BLOCKING = 'blockNumber'
const UNBLOCKING = 'unblockNumber'
/** How many outdated IDs are tried before unblocking a number fails. */
const MOST_STALE_IDS = 3

const logger = new Logger('BlockedNumbers')

function blockedNumbersQuery(pbxId: number) {
  return queryOptions({
    queryKey: [LISTS, pbxId],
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
  change({
    mutationKey: [BLOCKING],
    mutationFn: () => block(pbxId, number),
    onMutate: () => telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.BlockNumber),
    onError: failure =>
      showApiErrorToast(failure, {
        title: appI18n.t('confirmBlockNumberModal.toastBlockError', describe(number)),
        otherwise: '',
      }),
  })
}

export function blockNumberWithConfirmation(number: string): void {
  openConfirmationDialog({
    getTexts: t => ({
      title: t('confirmBlockNumberModal.title', describe(number)),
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
  change({
    mutationKey: [UNBLOCKING],
    mutationFn: () => unblock(pbxId, entry),
    onMutate: () => telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.UnblockNumber),
    onSuccess: () => {
      logger.info(`Unblocked ${number} true`)
      announce(appI18n.t('blockedNumbers.numberUnblocked', describe(entry.phoneNumber)))
    },
    onError: error => {
      logger.error(`Failed to unblock number ${number}`, error)
      showApiErrorToast(error, {
        title: appI18n.t('confirmBlockNumberModal.toastUnblockError', describe(entry.phoneNumber)),
        otherwise: '',
      })
    },
  })
}

function change(options: MutationOptions): void {
  const mutation = queryClient.getMutationCache().build(queryClient, { retry: 1, ...options })
  mutation.execute(undefined).catch(noop)
}

export function useIsBlockingNumber(): boolean {
  return useIsMutating({ mutationKey: [BLOCKING] }) > 0
}

/** Returns whether a number is blocked, and the functions to block and unblock it. */
export function useBlockNumberToggle(number: string | null | undefined) {
  const { data: blocked } = useBlockedNumbers()
  const entry = findBlockedNumberEntry(blocked, number)
  return {
    isNumberBlocked: entry !== undefined,
    canBlockNumber: isBlockableNumber(number),
    isBlocking: useIsBlockingNumber(),
    isUnblocking: useIsMutating({ mutationKey: [UNBLOCKING] }) > 0,
    blockNumberWithConfirmation: () => number && blockNumberWithConfirmation(number),
    unblockNumber: () => entry && unblockNumber(entry),
  }
}

async function block(pbxId: number, number: string): Promise<void> {
  const answer = await getApiFamilies().blockedNumbers.blockNumber(pbxId, normalizeBlockedNumber(number))
  if (answer.ok && answer.data) {
    const entry = { id: answer.data.id, phoneNumber: normalizeBlockedNumber(answer.data.phone_number) }
    await mendList(pbxId, list => [...list.filter(({ id }) => id !== entry.id), entry])
    return
  }
  if (!answer.ok && answer.problem !== 'CLIENT_ERROR') throw answer
  // The request is also rejected if a colleague has already blocked the number. Only the list shows whether that is
  // the reason.
  const list = await queryClient.fetchQuery({ ...blockedNumbersQuery(pbxId), staleTime: 0 })
  if (!findBlockedNumberEntry(list, number)) throw answer
  tellOtherWindows()
}

/**
 * Unblocks a number. Its ID is different if a colleague has unblocked and blocked it again, so a 404 response leads
 * to another attempt with the current ID.
 */
async function unblock(pbxId: number, entry: BlockedNumberEntry): Promise<void> {
  const query = blockedNumbersQuery(pbxId)
  let current: BlockedNumberEntry | undefined = entry
  for (let attempt = 0; current && attempt < MOST_STALE_IDS; attempt++) {
    const { id }: BlockedNumberEntry = current
    const answer = await getApiFamilies().blockedNumbers.unblockNumber(id)
    if (answer.ok) {
      await mendList(pbxId, list => list.filter(other => other.id !== id))
      return
    }
    if (answer.status !== NOT_FOUND) throw answer
    logger.info('Reloading blocked numbers, got 404 for a known blocked number id')
    const list = await queryClient.fetchQuery({ ...query, staleTime: 0 })
    current = findBlockedNumberEntry(list, entry.phoneNumber)
  }
  if (current) throw new Error('The number is still blocked.')
}

async function mendList(
  pbxId: number,
  mend: (list: BlockedNumberEntry[]) => BlockedNumberEntry[],
): Promise<void> {
  const { queryKey } = blockedNumbersQuery(pbxId)
  // A pending response may be older than this change.
  await waitForPendingResponses(queryKey)
  const list = queryClient.getQueryData(queryKey)
  if (list) queryClient.setQueryData(queryKey, mend(list))
  // There is no list to update if loading it failed before, so it is refetched.
  else void queryClient.invalidateQueries({ queryKey })
  tellOtherWindows()
}

// Each window has its own cache. Writing to the storage makes the other windows refetch the list.
function tellOtherWindows(): void {
  writeLocalStorageValue(StorageKey.BlockedNumbers, Date.now())
}

watchLocalStorage(StorageKey.BlockedNumbers, () => {
  void queryClient.invalidateQueries({ queryKey: [LISTS] })
})

function describe(number: string) {
  return { replace: { formattedPhoneNumber: formatPhoneNumberLocal(normalizeBlockedNumber(number)) } }
}
