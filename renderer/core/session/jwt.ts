// Reads the claims of a token without verifying its signature. Only the service can do that.

/** The signed-in user, as read from the access token. */
export interface SessionUser {
  id?: string | number
  username?: string
  first_name?: string
  last_name?: string
  email?: string
}

/** Each field with its preferred claim. The claim with the name of the field is the fallback. */
const TEXT_FIELDS = [
  ['username', 'cognito:username'],
  ['first_name', 'custom:first_name'],
  ['last_name', 'custom:last_name'],
  ['email', 'email'],
] as const

/** A larger issue time can't be in seconds. */
const MAX_ISSUE_TIME_SECONDS = 100_000_000_000

export function decodeJwtUser(token: string | null | undefined): SessionUser | undefined {
  if (!token) return undefined
  try {
    const claims = readClaims(token)
    const user: SessionUser = {}
    const id = claims['custom:user_id'] ?? claims.id
    if (typeof id === 'string' || typeof id === 'number') user.id = id
    for (const [field, preferredClaim] of TEXT_FIELDS) {
      const value = claims[preferredClaim] ?? claims[field]
      if (value != null) user[field] = String(value)
    }
    return user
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
  const isPlausible = typeof issuedAt === 'number' && issuedAt > 0 && issuedAt < MAX_ISSUE_TIME_SECONDS
  return isPlausible ? issuedAt * 1000 : null
}

/** Returns true for an unreadable token, and false for one without an expiry time. */
export function isJwtExpired(token: string): boolean {
  const claims = tryReadClaims(token)
  if (!claims) return true
  return typeof claims.exp === 'number' && claims.exp * 1000 < Date.now()
}

type Claims = Record<string, unknown>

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
  const binary = atob(payload.replaceAll('-', '+').replaceAll('_', '/'))
  const bytes = Uint8Array.from(binary, character => character.charCodeAt(0))
  const claims = JSON.parse(new TextDecoder().decode(bytes))
  if (typeof claims !== 'object' || claims === null) throw new Error('The payload of the token is no object.')
  return claims
}
