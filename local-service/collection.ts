// Stores the records of one type, and implements filters, search, order and pages for all lists.
import type { Page } from '../renderer/core/service/pagination'
import { HttpError } from './route-table'
import type { SeedUser } from './seed'

interface PbxRecord {
  id: number | string
  uuid?: string
  pbx_id: number
}

/** Stores the records of one type. Methods with a `person` only return records of the user's PBXs. */
export class Collection<Entry extends PbxRecord> {
  private entries: Entry[] | undefined
  private readonly addedEarly: Entry[] = []

  constructor(private readonly createSeed: () => Entry[]) {}

  /** All records. The initial ones are created at first use, because most runs need only a few types. */
  get all(): Entry[] {
    this.entries ??= [...this.createSeed(), ...this.addedEarly]
    return this.entries
  }

  of(person: SeedUser): Entry[] {
    const ids = new Set(person.pbx_ids)
    return this.all.filter(entry => ids.has(entry.pbx_id))
  }

  list(person: SeedUser, address: URL, rules?: ListRules<Entry>): Page<Entry> {
    return listPage(this.of(person), address, rules)
  }

  /** Returns the record with this id or uuid. Throws a 404 if there is none on the user's PBXs. */
  find(person: SeedUser, id: string): Entry {
    const entry = this.all.find(({ id: ownId, uuid }) => String(ownId) === id || uuid === id)
    if (!entry || !person.pbx_ids.includes(entry.pbx_id)) throw new HttpError(404, { message: 'Not found.' })
    return entry
  }

  /** The next free id, for records with consecutive ones. */
  get nextId(): number {
    return Math.max(0, ...this.all.map(({ id }) => Number(id))) + 1
  }

  add(entry: Entry): Entry {
    const entries = this.entries ?? this.addedEarly
    entries.push(entry)
    return entry
  }

  remove(entry: Entry): void {
    this.all.splice(this.all.indexOf(entry), 1)
  }
}

type Reader<Entry> = keyof Entry | ((entry: Entry) => string)

interface ListRules<Entry> {
  /** The fields in which the query parameter `search` looks for its text. */
  searched?: Reader<Entry>[]
  /**
   * Additional filters by the name of their query parameter: `unread=true` selects the records for which the function
   * `unread` returns `true` or an array that contains `true`.
   */
  filters?: Record<string, (entry: Entry) => unknown>
  /** The default number of records on a page. */
  pageSize?: number
}

const DEFAULT_LIMIT = 50

const collator = new Intl.Collator('en', { numeric: true })

/**
 * Returns the page for an address such as `/extensions/?type=ExtensionLine&ordering=-name&limit=25&offset=50`. A
 * parameter with the name of a filter or field selects records by it (`id=1,2` returns both), unless it is empty. Other
 * parameters are ignored.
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
  const getPageUrl = (start: number) => {
    const page = new URL(address)
    page.searchParams.set('limit', String(limit))
    page.searchParams.set('offset', String(start))
    return page.href
  }
  return {
    count: found.length,
    next: limit > 0 && offset + limit < found.length ? getPageUrl(offset + limit) : null,
    previous: offset > 0 ? getPageUrl(Math.max(0, offset - limit)) : null,
    results: found.slice(offset, offset + limit),
  }
}

function filterBy<Entry extends object>(
  query: URLSearchParams,
  filters: Record<string, (entry: Entry) => unknown>,
  entries: readonly Entry[],
): Entry[] {
  const conditions = [...query]
    .filter(([, value]) => value)
    .map(([name, value]) => ({ name, read: filters[name], accepted: value.split(',') }))
  return entries.filter(entry =>
    conditions.every(({ name, read, accepted }) => {
      if (!read && !Object.hasOwn(entry, name)) return true
      const values = [read ? read(entry) : Reflect.get(entry, name)].flat()
      return values.some(value => accepted.includes(String(value)))
    }),
  )
}

function search<Entry extends object>(
  text: string | null,
  fields: Reader<Entry>[],
  entries: Entry[],
): Entry[] {
  if (!text) return entries
  const searchText = foldText(text)
  const read = (entry: Entry, field: Reader<Entry>) =>
    String(typeof field === 'function' ? field(entry) : entry[field])
  return entries.filter(entry => fields.some(field => foldText(read(entry, field)).includes(searchText)))
}

/** Removes accents and case, so that "jose" finds "José". */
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

/** Reads a nested field: `location__name` is the `name` in `location`. */
function readField(entry: object, path: string): string {
  const value = path.split('__').reduce<unknown>((found, name) => Object(found)[name], entry)
  return String(value ?? '')
}

function readCount(text: string | null, fallback: number): number {
  return text && /^\d+$/.test(text) ? Number(text) : fallback
}
