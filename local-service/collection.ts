// The records of one kind, and the one way to list: filtered, searched, ordered and paged here.
import type { Page } from '@/core/service/paging'
import { Refusal } from './route-table'
import type { Person } from './seed'

interface OfPbx {
  id: number | string
  uuid?: string
  pbx_id: number
}

/** A person reads and changes what belongs to their own PBXs; for everything else there is no such record. */
export class Collection<Entry extends OfPbx> {
  private made: Entry[] | undefined
  private readonly addedBefore: Entry[] = []

  constructor(private readonly createSeed: () => Entry[]) {}

  /** Made when somebody first asks: few runs need more than a few kinds. */
  get all(): Entry[] {
    this.made ??= [...this.createSeed(), ...this.addedBefore]
    return this.made
  }

  of(person: Person): Entry[] {
    const ids = new Set(person.pbx_ids)
    return this.all.filter(entry => ids.has(entry.pbx_id))
  }

  list(person: Person, address: URL, rules?: ListRules<Entry>): Page<Entry> {
    return listPage(this.of(person), address, rules)
  }

  /** By its id or its uuid. */
  find(person: Person, id: string): Entry {
    const entry = this.all.find(({ id: own, uuid }) => String(own) === id || uuid === id)
    if (!entry || !person.pbx_ids.includes(entry.pbx_id)) throw new Refusal(404, { message: 'Not found.' })
    return entry
  }

  /** For records that count their ids. */
  get nextId(): number {
    return Math.max(0, ...this.all.map(({ id }) => Number(id))) + 1
  }

  add(entry: Entry): Entry {
    const entries = this.made ?? this.addedBefore
    entries.push(entry)
    return entry
  }

  remove(entry: Entry): void {
    this.all.splice(this.all.indexOf(entry), 1)
  }
}

type Reader<Entry> = keyof Entry | ((entry: Entry) => string)

interface ListRules<Entry> {
  /** What `search` looks through. */
  searched?: Reader<Entry>[]
  /**
   * What else the list can be asked for: `unread=true` keeps the records of which `unread` reads `true`, or a list
   * that has it.
   */
  filters?: Record<string, (entry: Entry) => unknown>
  /** How many one page has, unless it is asked for another number. */
  pageSize?: number
}

const DEFAULT_LIMIT = 50

const collator = new Intl.Collator('en', { numeric: true })

/**
 * Answers an address such as `/extensions/?type=ExtensionLine&ordering=-name&limit=25&offset=50`. A parameter
 * named like a filter or a field of the records filters by it (`id=1,2` keeps both), unless it is empty; all others
 * leave the list alone.
 */
export function listPage<Entry extends object>(
  entries: readonly Entry[],
  address: URL,
  { searched = [], filters = {}, pageSize = DEFAULT_LIMIT }: ListRules<Entry> = {},
): Page<Entry> {
  const query = address.searchParams
  const found = orderBy(
    query.get('ordering'),
    search(query.get('search'), searched, filterBy(query, filters, entries)),
  )
  const limit = readCount(query.get('limit'), query.get('paginate') === 'false' ? found.length : pageSize)
  const offset = readCount(query.get('offset'), 0)
  const at = (start: number) => {
    const page = new URL(address)
    page.searchParams.set('limit', String(limit))
    page.searchParams.set('offset', String(start))
    return page.href
  }
  return {
    count: found.length,
    next: limit > 0 && offset + limit < found.length ? at(offset + limit) : null,
    previous: offset > 0 ? at(Math.max(0, offset - limit)) : null,
    results: found.slice(offset, offset + limit),
  }
}

function filterBy<Entry extends object>(
  query: URLSearchParams,
  filters: Record<string, (entry: Entry) => unknown>,
  entries: readonly Entry[],
): Entry[] {
  const asked = [...query]
    .filter(([, value]) => value)
    .map(([name, value]) => ({ name, read: filters[name], wanted: value.split(',') }))
  return entries.filter(entry =>
    asked.every(({ name, read, wanted }) => {
      if (!read && !Object.hasOwn(entry, name)) return true
      const values = [read ? read(entry) : Reflect.get(entry, name)].flat()
      return values.some(value => wanted.includes(String(value)))
    }),
  )
}

function search<Entry extends object>(
  text: string | null,
  fields: Reader<Entry>[],
  entries: Entry[],
): Entry[] {
  if (!text) return entries
  const wanted = foldText(text)
  const read = (entry: Entry, field: Reader<Entry>) =>
    String(typeof field === 'function' ? field(entry) : entry[field])
  return entries.filter(entry => fields.some(field => foldText(read(entry, field)).includes(wanted)))
}
/** "José" is found by "jose". */
function foldText(text: string): string {
  return text.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
}

function orderBy<Entry extends object>(ordering: string | null, entries: Entry[]): Entry[] {
  const fields = (ordering ?? '').split(',').filter(Boolean)
  const compare = (left: Entry, right: Entry): number => {
    for (const field of fields) {
      const name = field.replace(/^-/, '')
      const order = collator.compare(readField(left, name), readField(right, name))
      if (order !== 0) return field.startsWith('-') ? -order : order
    }
    return 0
  }
  return fields.length > 0 ? entries.toSorted(compare) : entries
}

/** `location__name` is the name of the location. */
function readField(entry: object, path: string): string {
  const value = path.split('__').reduce<unknown>((found, name) => Object(found)[name], entry)
  return String(value ?? '')
}

function readCount(text: string | null, fallback: number): number {
  return text && /^\d+$/.test(text) ? Number(text) : fallback
}
