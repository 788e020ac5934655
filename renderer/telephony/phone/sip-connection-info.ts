/*
 * Builds the query that loads the SIP credentials and servers of an extension, and treats an
 * answer without registration servers as a failure. A set shared by the queries of this window
 * keeps repeated failures from being logged as errors again.
 */
import { queryOptions } from '@tanstack/react-query'
import { unwrapResponse } from '@/core/http/unwrap-response'
import { Logger } from '@/core/logging/logger'
import type { ApiFamilies } from '@/core/service/api-families'
import { hasRegistrationServers } from '../sip/credentials'

const FRESH_MS = 15 * 60_000

const logger = new Logger('sipQueriesLogger')
/** Extensions for which a missing server was reported. Each is reported once. */
const reportedExtensions = new Set<number>()

/** Creates the query for the credentials and servers with which the softphone registers as this extension. */
export function sipConnectionInfoQuery(extensions: ApiFamilies['extensions'], extensionId: number) {
  return queryOptions({
    queryKey: ['sip', extensionId],
    gcTime: FRESH_MS,
    staleTime: FRESH_MS,
    retry: false,
    queryFn: async ({ signal }) => {
      const info = unwrapResponse(await extensions.getSipConnectionInfo(extensionId, { signal }))
      if (hasRegistrationServers(info)) {
        // A good answer ends the episode, so servers that go missing later are logged as an error
        // again.
        reportedExtensions.delete(extensionId)
        return info
      }
      if (reportedExtensions.has(extensionId)) {
        logger.debug('SIP connection info still has no registration servers', { extensionId })
      } else {
        reportedExtensions.add(extensionId)
        const message = 'SIP connection info has no registration servers - PBX cannot register'
        logger.error(message, undefined, {
          extensionId,
          registrationServers: info.registration_servers ?? null,
        })
      }
      // Throwing makes the query fail, so the softphone never gets unusable info as data. With
      // retries off, the failure surfaces at once.
      throw { type: 'contract_violation', message: 'SIP connection info returned no registration servers' }
    },
  })
}
