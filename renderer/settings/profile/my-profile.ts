// The account of the signed-in user.
import { queryOptions, useMutation } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { USERS_KEY_PREFIX } from '@/core/cache/query-keys'
import { updateCachedRecord } from '@/core/cache/saved-record'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { invalidateRecords } from '@/core/records/changes'
import type { Id } from '@/core/service/route'
import type { UserAccount } from '@/core/service/users'
import { getApiFamilies } from '@/core/session/use-api'
import { renameSessionUser } from '@/core/session/user-session-record'

export type FullNameFormValues = Pick<UserAccount, 'first_name' | 'last_name'>

/**
 * The query and the cache update after a save share this key, so that a saved name lands in the
 * entry that the page reads.
 */
const myProfileQueryKey = (userId: Id) => [...USERS_KEY_PREFIX, 'myProfile', userId]

export function myProfileQuery(userId: Id) {
  return queryOptions({
    queryKey: myProfileQueryKey(userId),
    // The signal lets the query library cancel a request whose result is no longer needed.
    queryFn: async ({ signal }) => unwrapResponse(await getApiFamilies().users.getUser(userId, { signal })),
    // Another tab or a colleague may have changed the name.
    staleTime: 0,
  })
}

/** Saves the given parts of the name. */
export function useUpdateMyProfile(userId: Id) {
  const { t } = useTranslation()
  return useMutation({
    mutationFn: async (changes: Partial<FullNameFormValues>) => {
      // Trims the given parts and adds no others: `{ last_name: 'Bell ' }` becomes `{ last_name:
      // 'Bell' }`, and the first name is not sent.
      const name = Object.fromEntries(Object.entries(changes).map(([field, text]) => [field, text.trim()]))
      unwrapResponse(await getApiFamilies().users.updateUser(userId, name))
      // Passes the trimmed name on to `onSuccess`, so that the cache and the session get what was
      // sent and not what was typed.
      return name
    },
    onSuccess: async name => {
      await updateCachedRecord(myProfileQueryKey(userId), name)
      renameSessionUser(name)
      showSuccessToast({ message: t('profileSettings.editMyProfile.successProfile') })
    },
    onError: error => showApiErrorToast(error, { title: t('profileSettings.editMyProfile.errProfile') }),
    // Runs after a failure too, because a failed request leaves open whether the service has
    // stored the name.
    onSettled: () => void invalidateRecords('user'),
  })
}
