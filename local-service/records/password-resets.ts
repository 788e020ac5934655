// Resets passwords, in the formats of two services. The user receives a link by email, which can be used once. The
// emails are only stored here.
import { randomUUID } from 'node:crypto'
import type { ServiceContext } from '../record-types'
import { defineRoutes, HttpError } from '../route-table'
import type { SeedUser } from '../seed'
import type { UserAccounts } from '../user-accounts'

interface Mail {
  to: string
  /** The path of the link in the web app. */
  path: string
}

/** The rules for passwords, with the message of each service. */
const PASSWORD_RULES = [
  {
    isBroken: (password: string) => password.length < 15,
    legacy: 'This password is too short. It must contain at least 15 characters.',
    gateway: 'Password does not meet the requirements.',
  },
  {
    isBroken: (password: string) => password.trim() !== password,
    legacy: 'This password starts or ends with a space.',
    gateway: "Password can't start or end with a space",
  },
  {
    isBroken: (password: string) => /^\d+$/.test(password),
    legacy: 'This password is entirely numeric.',
    gateway: 'Password does not meet the requirements.',
  },
  {
    isBroken: (password: string, { username }: SeedUser) => password.toLowerCase().includes(username),
    legacy: 'The password is too similar to the username.',
    gateway: 'The password is too similar to the username.',
  },
]

class PasswordResets {
  /** All emails, the oldest first. */
  readonly mails: Mail[] = []

  private readonly usersByToken = new Map<string, SeedUser>()

  constructor(private readonly accounts: UserAccounts) {}

  /** Sends a reset link if the user exists. The response is the same if not. */
  request(login: string, createPath: (token: string, person: SeedUser) => string): void {
    const person = this.accounts.findByLogin(login)
    if (person) this.send(person, createPath)
  }

  /** Sends a reset link and returns its path. */
  send(person: SeedUser, createPath: (token: string, person: SeedUser) => string): string {
    const token = randomUUID()
    const path = createPath(token, person)
    this.usersByToken.set(token, person)
    this.mails.push({ to: person.email, path })
    return path
  }

  find(token: string): SeedUser | undefined {
    return this.usersByToken.get(token)
  }

  complete(token: string, password: string): void {
    const person = this.find(token)
    if (person) person.password = password
    this.usersByToken.delete(token)
  }
}

export default function passwordResets({ accounts }: ServiceContext) {
  const resets = new PasswordResets(accounts)
  const findBrokenRules = (password: string, person: SeedUser) =>
    PASSWORD_RULES.filter(rule => rule.isBroken(password, person))
  const createTokenError = () =>
    new HttpError(400, { code: 'invalid_token', message: 'The token is invalid.' })

  return {
    mails: resets.mails,
    sendLink: (person: SeedUser) => resets.send(person, token => `/reset-password/token/${token}`),
    routes: defineRoutes({
      'POST /app/v1/password-reset/request/': {
        withoutToken: ({ text }) =>
          resets.request(text('email'), (token, { id }) => `/reset-password/${encodeId(id)}/${token}`),
      },
      'POST /app/v1/password-reset/confirm/': {
        withoutToken: ({ text }) => {
          const person = resets.find(text('token'))
          if (!person || encodeId(person.id) !== text('uidb64')) {
            throw new HttpError(400, { message: 'Invalid token.', detail: 'Invalid token.' })
          }
          const broken = findBrokenRules(text('new_password'), person).map(rule => rule.legacy)
          if (broken.length > 0) throw new HttpError(400, { message: 'Invalid input.', new_password: broken })
          resets.complete(text('token'), text('new_password'))
        },
      },

      'POST /customers/v1/password-reset/request': {
        withoutToken: ({ text }) => resets.request(text('login'), token => `/reset-password/token/${token}`),
      },
      'POST /customers/v1/password-reset/validate': {
        withoutToken: ({ text }) => {
          if (!resets.find(text('token'))) throw createTokenError()
        },
      },
      'POST /customers/v1/password-reset/confirm': {
        withoutToken: ({ text }) => {
          const person = resets.find(text('token'))
          if (!person) throw createTokenError()
          const [broken] = findBrokenRules(text('new_password'), person)
          if (broken) {
            throw new HttpError(400, {
              code: 'invalid_password',
              message: 'The password was refused.',
              error: broken.gateway,
            })
          }
          resets.complete(text('token'), text('new_password'))
        },
      },
    }),
  }
}

function encodeId(id: number): string {
  return Buffer.from(String(id)).toString('base64url')
}
