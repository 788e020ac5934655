// Defines a type of records: its initial data, its routes and its commands on the control page. The default export
// of each file in `records/` is a function that creates one type. It is named after the records, such as `hotelRooms`.
// The service finds these files by itself.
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

/** The values of an command's input fields. */
interface InputValues {
  /** Returns the value of an input field that a type of records has added. */
  read: (field: string) => string
  person: string
  notice: string
  status: number
  seconds: number
  scope: FaultScope
  request: string
  answer: number
  flag: string
}

/** What developers can run on the control page: functions by the text beside their button. */
export type ControlPageCommands = Record<string, (values: InputValues) => void>

/** The input fields of commands by name, each with its options or with its initial number. */
export type ControlPageInputFields = Record<string, number | string[]>

interface RecordType {
  /** Created with `defineRoutes`. */
  routes?: Routes
  /** Commands by their text: `'The desk phone of {person} rings'`. */
  commands?: ControlPageCommands
  /** The input fields that only the commands of this type use. */
  fields?: ControlPageInputFields
}

type RecordTypeFactory<Type extends RecordType = RecordType> = (context: ServiceContext) => Type

/** Everything that a type of records can use. */
export interface ServiceContext {
  seed: Seed
  accounts: UserAccounts
  files: FileStorage
  pbx: SipPbx | undefined
  realtime: Realtime
  /** The address of the web app. */
  webUrl: string
  /** Returns the current time of the service, which tests can change. */
  now: () => number
  /** Returns the object that another type of records has created in the same service. */
  get: <Type extends RecordType>(factory: RecordTypeFactory<Type>) => Type
}

/** Loads the functions that create the types: the default exports of the files in `records/`, without sub-folders. */
export async function loadRecordTypeFactories(): Promise<RecordTypeFactory[]> {
  const folder = join(import.meta.dirname, 'records')
  const names = readdirSync(folder).filter(name => name.endsWith('.ts') && !name.endsWith('.test.ts'))
  return Promise.all(
    names.map(async name => {
      const { default: factory } = await import(pathToFileURL(join(folder, name)).href)
      if (typeof factory !== 'function')
        throw new Error(`local-service/records/${name} has no default export.`)
      return factory
    }),
  )
}

/** Finds single types with `get`, and contains the routes, commands and input fields of all types together. */
export interface RecordTypeRegistry {
  get: ServiceContext['get']
  routes: Routes
  commands: ControlPageCommands
  fields: ControlPageInputFields
}

export function createRecordTypeRegistry(
  factories: RecordTypeFactory[],
  context: Omit<ServiceContext, 'get'>,
): RecordTypeRegistry {
  const instances = new Map<RecordTypeFactory, RecordType>()
  const get = <Type extends RecordType>(factory: RecordTypeFactory<Type>): Type => {
    const recordType = (instances.get(factory) as Type | undefined) ?? factory({ ...context, get })
    instances.set(factory, recordType)
    return recordType
  }
  const all: RecordTypeRegistry = { get, routes: {}, commands: {}, fields: {} }
  for (const recordType of factories.map(get)) {
    for (const name of Object.keys(recordType.routes ?? {})) {
      if (Object.hasOwn(all.routes, name)) throw new Error(`Two kinds of records answer ${name}.`)
    }
    Object.assign(all.routes, recordType.routes)
    Object.assign(all.commands, recordType.commands)
    Object.assign(all.fields, recordType.fields)
  }
  return all
}
