import axios from 'axios'
import type { HttpClient } from './http-client'

/** Refuses every request while the session is expired, without a word to the service. */
export function installSessionExpiredGuard(clients: HttpClient[], isSessionExpired: () => boolean): void {
  for (const { requester } of clients) {
    // The last step before the wire: a request may have waited for the very refresh that ended the session.
    const { adapter } = requester.defaults
    requester.defaults.adapter = async config => {
      if (isSessionExpired()) throw new axios.CanceledError('Session expired')
      return axios.getAdapter(adapter, config)(config)
    }
  }
}
