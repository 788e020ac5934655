// The users' sign-ins: tokens, their expiry and the responses to a sign-in. Users are identified by username or email.
import { createHmac, randomBytes, randomUUID } from 'node:crypto'
import type { LoginRejection, TokenPair } from '@/core/service/auth'
import { HttpError } from './route-table'
import type { SeedUser } from './seed'

/** Error responses to a sign-in while the password must be changed first. */
export const SIGN_IN_REJECTIONS = {
  password_reset_required: {
    level: 'warning',
    message: 'Your password has expired. Ask your administrator for a new one.',
  },
  password_reset_email_sent: {
    level: 'info',
    message: 'Your password has to be changed. We have sent you an email with a link.',
  },
  password_update_admin_notified: {
    level: 'info',
    message: 'Your password has to be changed. Your administrator has been told.',
  },
  password_update_support_form: {
    level: 'warning',
    message: 'Your password has to be changed. Please tell us who you are.',
    support_form_url: 'https://support.vantri.example/password',
    action_label: 'Open the form',
  },
}
type SignInRejectionCode = keyof typeof SIGN_IN_REJECTIONS

export function isSignInRejectionCode(name: string): name is SignInRejectionCode {
  return Object.hasOwn(SIGN_IN_REJECTIONS, name)
}

interface IssuedToken {
  person: SeedUser
  expiresAt: number
}

const ACCESS_TOKEN_SECONDS = 10 * 60
const REFRESH_TOKEN_SECONDS = 30 * 24 * 60 * 60
/** Longer than the timeout of a request, so that a client can repeat a refresh whose response was lost. */
const SPENT_TOKEN_MS = 2 * 60_000

export class UserAccounts {
  /** The lifetime of access tokens that are issued from now on. With a negative value, they have already expired. */
  accessTokenSeconds = ACCESS_TOKEN_SECONDS

  private readonly key = randomBytes(32)
  private readonly accessTokens = new Map<string, IssuedToken>()
  private readonly refreshTokens = new Map<string, IssuedToken>()
  /** Spent refresh tokens, with the pair that each of them returned. */
  private readonly spentTokens = new Map<string, IssuedToken & { pair: TokenPair }>()
  private readonly signInRejections = new Map<SeedUser, HttpError>()

  constructor(
    readonly all: readonly SeedUser[],
    private readonly now: () => number,
  ) {}

  find(username: string): SeedUser {
    const person = this.findByLogin(username)
    if (!person) throw new Error(`There is no user ${username}.`)
    return person
  }

  /** Signs the user in without the sign-in page, and returns the tokens. */
  signIn(username: string): TokenPair {
    return this.issuePair(this.find(username))
  }

  /** Expires all access tokens of the user. The refresh tokens stay valid. */
  expireAccessToken(username: string): void {
    deleteTokensOf(this.accessTokens, this.find(username))
  }

  /** Expires all refresh tokens of the user, so that the next refresh responds with 401. */
  expireRefreshToken(username: string): void {
    const person = this.find(username)
    deleteTokensOf(this.refreshTokens, person)
    deleteTokensOf(this.spentTokens, person)
  }

  /** Rejects the right password with this error response, until `clearSignInRejection` is called. */
  setSignInRejection(username: string, rejection: SignInRejectionCode, fields: LoginRejection = {}): void {
    const body = { code: rejection, status: 403, ...SIGN_IN_REJECTIONS[rejection], ...fields }
    this.signInRejections.set(this.find(username), new HttpError(403, body))
  }

  clearSignInRejection(username: string): void {
    this.signInRejections.delete(this.find(username))
  }

  checkPassword(username: string, password: string): TokenPair {
    const person = this.findByLogin(username)
    if (!person || person.password !== password) {
      throw new HttpError(401, {
        code: 'invalid_credentials',
        status: 401,
        message: 'No active account found with the given credentials.',
      })
    }
    const rejection = this.signInRejections.get(person)
    if (rejection) throw rejection
    return this.issuePair(person)
  }

  /** Returns a new pair, and the same one again if the token is sent once more within two minutes. */
  refresh(token: string): TokenPair {
    const spent = this.spentTokens.get(token)
    if (spent && spent.expiresAt > this.now()) return spent.pair
    const person = this.findTokenUser(this.refreshTokens, token)
    this.refreshTokens.delete(token)
    const pair = this.issuePair(person)
    this.spentTokens.set(token, { person, pair, expiresAt: this.now() + SPENT_TOKEN_MS })
    return pair
  }

  findByAccessToken(token: string | undefined): SeedUser {
    return this.findTokenUser(this.accessTokens, token ?? '')
  }

  findByLogin(username: string): SeedUser | undefined {
    return this.all.find(person => person.username === username || person.email === username)
  }

  private findTokenUser(tokens: Map<string, IssuedToken>, token: string): SeedUser {
    const issued = tokens.get(token)
    if (!issued || issued.expiresAt <= this.now()) {
      throw new HttpError(401, { code: 'token_not_valid', message: 'Token is invalid or expired.' })
    }
    return issued.person
  }

  private issuePair(person: SeedUser): TokenPair {
    return {
      access: this.issue(this.accessTokens, person, this.accessTokenSeconds),
      refresh: this.issue(this.refreshTokens, person, REFRESH_TOKEN_SECONDS),
    }
  }

  private issue(tokens: Map<string, IssuedToken>, person: SeedUser, seconds: number): string {
    const issuedAt = Math.floor(this.now() / 1000)
    const token = this.sign({
      'custom:user_id': person.id,
      username: person.username,
      first_name: person.first_name,
      last_name: person.last_name,
      email: person.email,
      iat: issuedAt,
      exp: issuedAt + seconds,
      jti: randomUUID(),
    })
    tokens.set(token, { person, expiresAt: (issuedAt + seconds) * 1000 })
    return token
  }

  private sign(payload: object): string {
    const encode = (part: object) => Buffer.from(JSON.stringify(part)).toString('base64url')
    const content = `${encode({ alg: 'HS256', typ: 'JWT' })}.${encode(payload)}`
    return `${content}.${createHmac('sha256', this.key).update(content).digest('base64url')}`
  }
}

function deleteTokensOf(tokens: Map<string, IssuedToken>, person: SeedUser): void {
  for (const [token, issued] of tokens) if (issued.person === person) tokens.delete(token)
}
