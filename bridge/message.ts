// What a message between a page and the shell is made of. The tables beside this file are written with it.
import type { Check } from './checks'

export type WindowRole = 'main' | 'popup'
/** Whose page may send a message: that of one window, or of every window of the app. */
export type Sender = WindowRole | 'any'

interface Message<Values extends unknown[], Reply = never> {
  checks: Check<unknown>[]
  /** Known to the compiler alone. */
  types?: { values: Values; answer: Reply }
}

interface PageMessage<Values extends unknown[], Reply = never> extends Message<Values, Reply> {
  sender: Sender
}

type Checks<Values extends unknown[]> = { [Index in keyof Values]-?: Check<Values[Index]> }

export type ValuesOf<Entry> = Entry extends Message<infer Values, unknown> ? Values : never
export type AnswerOf<Entry> = Entry extends Message<unknown[], infer Reply> ? Reply : never

/** What a page tells the shell. */
export function notice<Values extends unknown[] = []>(
  sender: Sender,
  ...checks: Checks<Values>
): PageMessage<Values> {
  return { sender, checks }
}

/** What a page asks the shell. */
export function request<Reply, Values extends unknown[] = []>(
  sender: Sender,
  ...checks: Checks<Values>
): PageMessage<Values, Reply> {
  return { sender, checks }
}

/** What the shell tells a page. */
export function shellNotice<Values extends unknown[] = []>(...checks: Checks<Values>): Message<Values> {
  return { checks }
}

/** The values as the message has them; none when one of them isn't what it should be. */
export function readValues<Entry extends Message<unknown[], unknown>>(
  { checks }: Entry,
  values: unknown[],
): ValuesOf<Entry> | undefined {
  const taken: unknown = values.slice(0, checks.length)
  const isRight = (_taken: unknown): _taken is ValuesOf<Entry> =>
    checks.every((check, index) => check(values[index]))
  return isRight(taken) ? taken : undefined
}

/** The names of a table, for whoever treats all of its messages alike. */
export function listNames<Table extends object>(table: Table): Extract<keyof Table, string>[] {
  const names: Extract<keyof Table, string>[] = []
  for (const name in table) names.push(name)
  return names
}
