// Defines the messages between a page and the shell, for the tables in this folder.
import type { TypeGuard } from './checks'

export type WindowRole = 'main' | 'popup'
/** The window whose page may send a message. `any` stands for all windows. */
export type AllowedSenderWindow = WindowRole | 'any'

interface Message<Values extends unknown[], Response = never> {
  checks: TypeGuard<unknown>[]
  /** Never set: it only carries the types. */
  types?: { values: Values; response: Response }
}

interface MessageToShell<Values extends unknown[], Response = never> extends Message<Values, Response> {
  sender: AllowedSenderWindow
}

type Checks<Values extends unknown[]> = { [Index in keyof Values]-?: TypeGuard<Values[Index]> }

export type MessageValuesOf<Entry> = Entry extends Message<infer Values, unknown> ? Values : never
export type RequestResultOf<Entry> = Entry extends Message<unknown[], infer Response> ? Response : never

/** Defines a message from a page to the shell, without a response. */
export function defineMessageToShell<Values extends unknown[] = []>(
  sender: AllowedSenderWindow,
  ...checks: Checks<Values>
): MessageToShell<Values> {
  return { sender, checks }
}

/** Defines a request from a page to the shell. */
export function defineRequestToShell<Response, Values extends unknown[] = []>(
  sender: AllowedSenderWindow,
  ...checks: Checks<Values>
): MessageToShell<Values, Response> {
  return { sender, checks }
}

/** Defines a message from the shell to a page. */
export function defineMessageToPage<Values extends unknown[] = []>(
  ...checks: Checks<Values>
): Message<Values> {
  return { checks }
}

/** Returns the values of a message without surplus ones, or `undefined` if one is invalid. */
export function readMessageValues<Entry extends Message<unknown[], unknown>>(
  { checks }: Entry,
  values: unknown[],
): MessageValuesOf<Entry> | undefined {
  const messageValues: unknown = values.slice(0, checks.length)
  const areValid = (_values: unknown): _values is MessageValuesOf<Entry> =>
    checks.every((check, index) => check(values[index]))
  return areValid(messageValues) ? messageValues : undefined
}

/** Returns the names of all messages in a table. */
export function getMessageNames<Table extends object>(table: Table): Extract<keyof Table, string>[] {
  const names: Extract<keyof Table, string>[] = []
  for (const name in table) names.push(name)
  return names
}
