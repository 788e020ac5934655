import axios from 'axios'
import type { HttpClient } from './http-client'

/** Cancels all requests while the session is expired, before they are sent. */
export function installSessionExpiredGuard(clients: HttpClient[], isSessionExpired: () => boolean): void {
  for (const { requester } of clients) {
    // The check runs in the adapter, right before sending: the session may expire while a request waits for a token
    // refresh.
    const { adapter } = requester.defaults
    requester.defaults.adapter = async config => {
      if (isSessionExpired()) throw new axios.CanceledError('Session expired')
      return axios.getAdapter(adapter, config)(config)
    }
  }
}
