// One kind of records: what the service has of it at the start, what it answers about it, and what a person can
// tell it. Each stands in a file of its own in `records/`, as its default export; the service finds the file.
import { readdirSync } from 'node:fs'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import type { FaultRange } from './faults'
import type { FileStorage } from './file-storage'
import type { SipPbx } from './pbx/sip-pbx'
import type { People } from './people'
import type { Realtime } from './realtime/realtime'
import type { Routes } from './route-table'
import type { Seed } from './seed'

/** What stood in the blanks of a sentence. */
interface Said {
  /** Whatever stands in a blank that a kind of records has added. */
  read: (blank: string) => string
  person: string
  notice: string
  status: number
  seconds: number
  range: FaultRange
  request: string
  answer: number
  flag: string
}

export type Sentences = Record<string, (said: Said) => void>

/** What a blank offers: a choice, or a number to start from. */
export type Blanks = Record<string, number | string[]>

interface Kind {
  /** Written with `defineRoutes`. */
  routes?: Routes
  /** By their words: `'Somebody sends a fax to {person}'`. */
  sentences?: Sentences
  /** What may stand in the blanks that no other sentence has. */
  blanks?: Blanks
}

type KindMaker<Made extends Kind = Kind> = (surroundings: Surroundings) => Made

/** What every kind can build on. */
export interface Surroundings {
  data: Seed
  people: People
  files: FileStorage
  pbx: SipPbx | undefined
  realtime: Realtime
  /** Where people open the pages. */
  webUrl: string
  /** The time of the service, which tests can move. */
  now: () => number
  /** Another kind of the same service, with whatever it offers. */
  get: <Made extends Kind>(make: KindMaker<Made>) => Made
}

/** Everything in `records/`; its folders hold what the files there need. */
export async function findKinds(): Promise<KindMaker[]> {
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

export interface Kinds {
  get: Surroundings['get']
  routes: Routes
  sentences: Sentences
  blanks: Blanks
}

export function makeKinds(makers: KindMaker[], surroundings: Omit<Surroundings, 'get'>): Kinds {
  const made = new Map<KindMaker, Kind>()
  const get = <Made extends Kind>(make: KindMaker<Made>): Made => {
    const kind = (made.get(make) as Made | undefined) ?? make({ ...surroundings, get })
    made.set(make, kind)
    return kind
  }
  const all: Kinds = { get, routes: {}, sentences: {}, blanks: {} }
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
