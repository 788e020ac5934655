// Defines the messages between a page and the shell, for the tables in this folder.
import type { TypeGuard } from './checks'

export type WindowRole = 'main' | 'popup'
/** The window whose page may send a message. `any` stands for all windows. */
export type SenderWindow = WindowRole | 'any'

interface Message<Values extends unknown[], Reply = never> {
  checks: TypeGuard<unknown>[]
  /** Never set: it only carries the types. */
  types?: { values: Values; answer: Reply }
}

interface PageMessage<Values extends unknown[], Reply = never> extends Message<Values, Reply> {
  sender: SenderWindow
}

type Checks<Values extends unknown[]> = { [Index in keyof Values]-?: TypeGuard<Values[Index]> }

export type MessageValuesOf<Entry> = Entry extends Message<infer Values, unknown> ? Values : never
export type RequestResultOf<Entry> = Entry extends Message<unknown[], infer Reply> ? Reply : never

/** Defines a message from a page to the shell, without a response. */
export function definePageMessage<Values extends unknown[] = []>(
  sender: SenderWindow,
  ...checks: Checks<Values>
): PageMessage<Values> {
  return { sender, checks }
}

/** Defines a request from a page to the shell. */
export function definePageRequest<Reply, Values extends unknown[] = []>(
  sender: SenderWindow,
  ...checks: Checks<Values>
): PageMessage<Values, Reply> {
  return { sender, checks }
}

/** Defines a message from the shell to a page. */
export function defineShellMessage<Values extends unknown[] = []>(
  ...checks: Checks<Values>
): Message<Values> {
  return { checks }
}

/** Returns the values of a message without surplus ones, or `undefined` if one is invalid. */
export function readMessageValues<Entry extends Message<unknown[], unknown>>(
  { checks }: Entry,
  values: unknown[],
): MessageValuesOf<Entry> | undefined {
  const expected: unknown = values.slice(0, checks.length)
  const areValid = (_taken: unknown): _taken is MessageValuesOf<Entry> =>
    checks.every((check, index) => check(values[index]))
  return areValid(expected) ? expected : undefined
}

/** Returns the names of all messages in a table. */
export function getMessageNames<Table extends object>(table: Table): Extract<keyof Table, string>[] {
  const names: Extract<keyof Table, string>[] = []
  for (const name in table) names.push(name)
  return names
}
