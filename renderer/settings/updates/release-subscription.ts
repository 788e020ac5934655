// The subscription of the signed-in user to emails about new releases, for this edition and the channel of its build.
import { queryOptions, useMutation, useQuery } from '@tanstack/react-query'
import { queryClient } from '@/core/cache/query-client'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { noop } from '@/core/page/noop'
import type { ReleaseEmailRoutes, ReleaseEmailSubscription } from '@/core/service/release-emails'
import { createRequestBuilders } from '@/core/service/route'
import { getGatewayTransport } from '@/core/session/gateway-client'
import { useUserSession } from '@/core/session/use-user-session'
import { useBuildChannelAndUpdateChannel } from '@/core/updates/release-channels'
import { useBuildPartnerId } from '@/ui/branding/use-partner-key'

const PATH = '/customers/v1/desktop-notifications'
const RETRY_MS = 400

/** The names that the service uses for the editions. */
const PARTNER_IDS: Record<string, string> = {
  '': 'vantri-voice',
  morvane: 'morvane-phones',
  'morvane-elvio': 'morvane-elvio-phones',
}

const subscriptionsQuery = (userId: unknown) =>
  queryOptions({
    queryKey: ['releaseSubscriptions', userId],
    queryFn: async ({ signal }) => {
      const listSubscriptions = createRequestBuilders<ReleaseEmailRoutes>(getGatewayTransport()).call(
        `GET ${PATH}`,
      )
      return unwrapResponse(await listSubscriptions({ signal })).subscriptions ?? []
    },
    retry: 2,
    retryDelay: failures => RETRY_MS * (failures + 1),
  })

export function useReleaseEmailSubscription() {
  const email = useUserSession(session => session.sessionUser?.email)
  const userId = useUserSession(session => session.sessionUser?.id)
  const built = useBuildChannelAndUpdateChannel()?.buildChannel
  const partnerKey = useBuildPartnerId()
  const partnerId = partnerKey === null ? undefined : (PARTNER_IDS[partnerKey] ?? partnerKey)
  const isReady = Boolean(email && built && partnerId)
  const query = subscriptionsQuery(userId)
  const { data, isError, isFetching, refetch } = useQuery({ ...query, enabled: isReady })
  const isCurrentSubscription = (subscription: ReleaseEmailSubscription) =>
    subscription.partner_id === partnerId && subscription.channel === built

  const change = useMutation({
    mutationFn: async (shouldSubscribe: boolean) => {
      if (!email || !built || !partnerId)
        throw new Error('The email address, edition or channel is not known yet')
      const requests = createRequestBuilders<ReleaseEmailRoutes>(getGatewayTransport())
      const body = { partnerId, channel: built }
      const response = shouldSubscribe
        ? await requests.send(`PUT ${PATH}`)({ ...body, endpoint: email, protocol: 'email' })
        : await requests.call(`DELETE ${PATH}`)({ data: body })
      unwrapResponse(response)
      const updated: ReleaseEmailSubscription = {
        partner_id: partnerId,
        channel: built,
        status: shouldSubscribe ? 'confirmed' : 'unsubscribed',
      }
      await queryClient.cancelQueries({ queryKey: query.queryKey })
      queryClient.setQueryData(query.queryKey, (all = []) => [
        ...all.filter(subscription => !isCurrentSubscription(subscription)),
        updated,
      ])
    },
    // The component shows the error.
    onError: noop,
  })

  const status = data?.find(isCurrentSubscription)?.status
  const isSubscribed = change.isPending ? change.variables : status === 'confirmed'
  return {
    email,
    isReady,
    isKnown: data !== undefined,
    isSubscribed,
    wasUnsubscribed:
      !isSubscribed && (change.isPending || status === 'unsubscribed' || status === 'suppressed'),
    isBusy: change.isPending || (isFetching && data === undefined),
    hasLoadFailed: isError && data === undefined,
    hasChangeFailed: change.isError,
    setSubscribed: change.mutate,
    retryLoading: () => void refetch(),
  }
}
