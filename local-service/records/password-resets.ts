// Forgotten passwords, as the two reset services treat them. Whoever asks is mailed a link, good for one new
// password; the mails stay here.
import { randomUUID } from 'node:crypto'
import type { Surroundings } from '../kind'
import type { People } from '../people'
import { defineRoutes, Refusal } from '../route-table'
import type { Person } from '../seed'

interface Mail {
  to: string
  /** Where its link leads within the web app. */
  path: string
}

/** What the services want of a password, and how each says so. */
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
    isBroken: (password: string, { username }: Person) => password.toLowerCase().includes(username),
    legacy: 'The password is too similar to the username.',
    gateway: 'The password is too similar to the username.',
  },
]

class PasswordResets {
  /** The oldest first. */
  readonly mails: Mail[] = []

  private readonly holders = new Map<string, Person>()

  constructor(private readonly people: People) {}

  /** Says nothing about whether there is such a person. */
  request(login: string, writePath: (token: string, person: Person) => string): void {
    const person = this.people.look(login)
    if (person) this.send(person, writePath)
  }

  /** Answers with where the link leads. */
  send(person: Person, writePath: (token: string, person: Person) => string): string {
    const token = randomUUID()
    const path = writePath(token, person)
    this.holders.set(token, person)
    this.mails.push({ to: person.email, path })
    return path
  }

  find(token: string): Person | undefined {
    return this.holders.get(token)
  }

  complete(token: string, password: string): void {
    const person = this.find(token)
    if (person) person.password = password
    this.holders.delete(token)
  }
}

export default function passwordResets({ people }: Surroundings) {
  const resets = new PasswordResets(people)
  const findBrokenRules = (password: string, person: Person) =>
    PASSWORD_RULES.filter(rule => rule.isBroken(password, person))
  const refuseToken = () => new Refusal(400, { code: 'invalid_token', message: 'The token is invalid.' })

  return {
    mails: resets.mails,
    sendLink: (person: Person) => resets.send(person, token => `/reset-password/token/${token}`),
    routes: defineRoutes({
      'POST /app/v1/password-reset/request/': {
        withoutToken: ({ text }) =>
          resets.request(text('email'), (token, { id }) => `/reset-password/${encodeId(id)}/${token}`),
      },
      'POST /app/v1/password-reset/confirm/': {
        withoutToken: ({ text }) => {
          const person = resets.find(text('token'))
          if (!person || encodeId(person.id) !== text('uidb64')) {
            throw new Refusal(400, { message: 'Invalid token.', detail: 'Invalid token.' })
          }
          const broken = findBrokenRules(text('new_password'), person).map(rule => rule.legacy)
          if (broken.length > 0) throw new Refusal(400, { message: 'Invalid input.', new_password: broken })
          resets.complete(text('token'), text('new_password'))
        },
      },

      'POST /customers/v1/password-reset/request': {
        withoutToken: ({ text }) => resets.request(text('login'), token => `/reset-password/token/${token}`),
      },
      'POST /customers/v1/password-reset/validate': {
        withoutToken: ({ text }) => {
          if (!resets.find(text('token'))) throw refuseToken()
        },
      },
      'POST /customers/v1/password-reset/confirm': {
        withoutToken: ({ text }) => {
          const person = resets.find(text('token'))
          if (!person) throw refuseToken()
          const [broken] = findBrokenRules(text('new_password'), person)
          if (broken) {
            throw new Refusal(400, {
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
