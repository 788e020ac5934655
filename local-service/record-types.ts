// Defines a type of records: its initial data, its routes and its instructions on the control page. Each is the default
// export of a file in `records/`, which the service finds by itself.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { FaultScope } from './faults'
import type { FileStorage } from './file-storage'
import type { SipPbx } from './pbx/sip-pbx'
import type { Realtime } from './realtime/realtime'
import type { Routes } from './route-table'
import type { Seed } from './seed'
import type { UserAccounts } from './user-accounts'

/** The values of an instruction's input fields. */
interface InputValues {
  /** Returns the value of an input field that a type of records has added. */
  read: (blank: string) => string
  person: string
  notice: string
  status: number
  seconds: number
  range: FaultScope
  request: string
  answer: number
  flag: string
}

export type ControlInstructions = Record<string, (said: InputValues) => void>

/** The options of an input field, or the initial value of a numeric one. */
export type ControlFieldDefaults = Record<string, number | string[]>

interface Kind {
  /** Created with `defineRoutes`. */
  routes?: Routes
  /** Instructions by their text: `'The desk phone of {person} rings'`. */
  sentences?: ControlInstructions
  /** Input fields that only these instructions use. */
  blanks?: ControlFieldDefaults
}

type KindMaker<Made extends Kind = Kind> = (surroundings: ServiceContext) => Made

/** Everything that a type of records can use. */
export interface ServiceContext {
  data: Seed
  people: UserAccounts
  files: FileStorage
  pbx: SipPbx | undefined
  realtime: Realtime
  /** The address of the web app. */
  webUrl: string
  /** Returns the current time of the service, which tests can change. */
  now: () => number
  /** Returns the object that another type of records has created in the same service. */
  get: <Made extends Kind>(make: KindMaker<Made>) => Made
}

/** Loads all types from the files in `records/`. Its sub-folders contain code that these files use. */
export async function loadRecordTypes(): Promise<KindMaker[]> {
  const folder = join(import.meta.dirname, 'records')
  const names = readdirSync(folder).filter(name => name.endsWith('.ts') && !name.endsWith('.test.ts'))
  return Promise.all(
    names.map(async name => {
      const { default: make } = await import(pathToFileURL(join(folder, name)).href)
      if (typeof make !== 'function') throw new Error(`local-service/records/${name} has no default export.`)
      return make
    }),
  )
}

export interface RecordTypes {
  get: ServiceContext['get']
  routes: Routes
  sentences: ControlInstructions
  blanks: ControlFieldDefaults
}

export function createRecordTypes(
  makers: KindMaker[],
  surroundings: Omit<ServiceContext, 'get'>,
): RecordTypes {
  const made = new Map<KindMaker, Kind>()
  const get = <Made extends Kind>(make: KindMaker<Made>): Made => {
    const kind = (made.get(make) as Made | undefined) ?? make({ ...surroundings, get })
    made.set(make, kind)
    return kind
  }
  const all: RecordTypes = { get, routes: {}, sentences: {}, blanks: {} }
  for (const kind of makers.map(get)) {
    for (const name of Object.keys(kind.routes ?? {})) {
      if (Object.hasOwn(all.routes, name)) throw new Error(`Two kinds of records answer ${name}.`)
    }
    Object.assign(all.routes, kind.routes)
    Object.assign(all.sentences, kind.sentences)
    Object.assign(all.blanks, kind.blanks)
  }
  return all
}
