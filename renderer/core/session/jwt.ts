// Reads what a token says about itself. Only the service can tell whether a token is genuine.

/** Who is signed in, as the access token tells it. */
export interface SessionUser {
  id?: string | number | undefined
  username?: string | undefined
  first_name?: string | undefined
  last_name?: string | undefined
  email?: string | undefined
}

type Claims = Record<string, unknown>

/** Issue times from this second on are no seconds: some issuers write milliseconds. */
const FIRST_IMPLAUSIBLE_SECOND = 100_000_000_000

export function decodeJwtUser(token: string | null | undefined): SessionUser | undefined {
  if (!token) return undefined
  try {
    const claims = readClaims(token)
    const text = (...names: string[]) => firstPresent(claims, names) as string | undefined
    return {
      id: firstPresent(claims, ['custom:user_id', 'id']) as string | number | undefined,
      username: text('cognito:username', 'username'),
      first_name: text('custom:first_name', 'first_name'),
      last_name: text('custom:last_name', 'last_name'),
      email: text('email'),
    }
  } catch (error) {
    console.error('Failed to parse JWT token:', error)
    return undefined
  }
}

export function getJwtExpiryMs(token: string): number | null {
  const expiry = tryReadClaims(token)?.exp
  return typeof expiry === 'number' && Number.isFinite(expiry) ? expiry * 1000 : null
}

export function getJwtIssuedAtMs(token: string): number | null {
  const issuedAt = tryReadClaims(token)?.iat
  const isPlausible = typeof issuedAt === 'number' && issuedAt > 0 && issuedAt < FIRST_IMPLAUSIBLE_SECOND
  return isPlausible ? issuedAt * 1000 : null
}

/** An unreadable token counts as expired, one without an end does not. */
export function isJwtExpired(token: string): boolean {
  const claims = tryReadClaims(token)
  if (!claims) return true
  return typeof claims.exp === 'number' && claims.exp * 1000 < Date.now()
}

function firstPresent(claims: Claims, names: string[]): unknown {
  return names.map(name => claims[name]).find(value => value != null)
}

function tryReadClaims(token: string): Claims | undefined {
  try {
    return readClaims(token)
  } catch {
    return undefined
  }
}

function readClaims(token: string): Claims {
  const payload = token.split('.')[1]
  if (!payload) throw new Error('The token has no payload.')
  const bytes = Uint8Array.from(atob(payload.replaceAll('-', '+').replaceAll('_', '/')), byte =>
    byte.charCodeAt(0),
  )
  const claims: unknown = JSON.parse(new TextDecoder().decode(bytes))
  if (typeof claims !== 'object' || claims === null) throw new Error('The payload of the token is no object.')
  return claims as Claims
}
