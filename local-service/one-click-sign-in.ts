// Signs a user in to the app with a click on the control page, without a password. The browser stores the tokens where
// the app reads them.
import { randomUUID } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { text } from 'node:stream/consumers'
import { StorageKey } from '@/core/storage/storage-keys'
import type { UserAccounts } from './user-accounts'

export const ONE_CLICK_SIGN_IN_PATH = '/local-sign-in'

/** Creates the handler for the sign-in buttons of the control page. Requests from other pages are rejected. */
export function createOneClickSignInHandler(accounts: UserAccounts, controlOrigins: string[]) {
  return async (request: IncomingMessage, response: ServerResponse): Promise<void> => {
    if (request.method !== 'POST' || !controlOrigins.includes(request.headers.origin ?? '')) {
      response.writeHead(403).end('Only the control page can sign users in.')
      return
    }
    const { access, refresh } = accounts.signIn(new URLSearchParams(await text(request)).get('person') ?? '')
    const stored = JSON.stringify({ appSessionJwts: { access_token: access, refresh_token: refresh } })
    const nonce = randomUUID()
    response
      .writeHead(200, {
        'Content-Type': 'text/html; charset=utf-8',
        'Cache-Control': 'no-store',
        'Content-Security-Policy': `default-src 'none'; script-src 'nonce-${nonce}'; frame-ancestors 'none'`,
      })
      .end(
        `<!doctype html><script nonce="${nonce}">
          localStorage.removeItem('${StorageKey.UserSessionData}')
          localStorage.setItem('${StorageKey.AuthData}', ${JSON.stringify(stored)})
          location.replace('/')
        </script>`,
      )
  }
}
