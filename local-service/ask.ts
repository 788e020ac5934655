import type { LocalService } from './service'

/** For tests: what this person is answered, or the status where nothing or a refusal comes back. */
export async function ask(
  { apiUrl, people }: LocalService,
  username: string,
  method: string,
  path: string,
  body?: object,
) {
  const isForm = body instanceof FormData
  const response = await fetch(apiUrl + path, {
    method,
    headers: {
      Authorization: `Bearer ${people.signIn(username).access}`,
      ...(body && !isForm && { 'Content-Type': 'application/json' }),
    },
    ...(body && { body: isForm ? body : JSON.stringify(body) }),
  })
  return response.status === 200 ? response.json() : response.status
}
