import type { LocalService } from './service'

/**
 * For tests: sends a request as this user. Resolves to the body of the response, or to its status if it has no body or
 * is an error.
 */
export async function sendRequestAs(
  { apiUrl, accounts }: LocalService,
  username: string,
  method: string,
  path: string,
  body?: object,
) {
  const isForm = body instanceof FormData
  const response = await fetch(apiUrl + path, {
    method,
    headers: {
      Authorization: `Bearer ${accounts.signIn(username).access}`,
      ...(body && !isForm && { 'Content-Type': 'application/json' }),
    },
    ...(body && { body: isForm ? body : JSON.stringify(body) }),
  })
  return response.status === 200 ? response.json() : response.status
}
