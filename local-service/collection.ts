// The one way to list: every collection is filtered, searched, ordered and paged here.
import type { Page } from '@/core/service/paging'

interface ListRules<Entry> {
  /** The fields that `search` looks through. */
  searched?: (keyof Entry)[]
}

const DEFAULT_LIMIT = 50

const collator = new Intl.Collator('en', { numeric: true })

/**
 * Answers an address such as `/extensions/?type=ExtensionLine&ordering=-name&limit=25&offset=50`. A parameter
 * named like a field of the records filters by it (`id=1,2` keeps both), unless it is empty; all others leave
 * the list alone.
 */
export function listPage<Entry extends object>(
  entries: readonly Entry[],
  address: URL,
  { searched = [] }: ListRules<Entry> = {},
): Page<Entry> {
  const query = address.searchParams
  const found = orderBy(
    query.get('ordering'),
    search(query.get('search'), searched, filterByFields(query, entries)),
  )
  const limit = readCount(query.get('limit'), DEFAULT_LIMIT)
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

function filterByFields<Entry extends object>(query: URLSearchParams, entries: readonly Entry[]): Entry[] {
  const filters = [...query]
    .filter(([, value]) => value)
    .map(([name, value]) => ({ name, wanted: value.split(',') }))
  return entries.filter(entry =>
    filters.every(
      ({ name, wanted }) => !Object.hasOwn(entry, name) || wanted.includes(String(Reflect.get(entry, name))),
    ),
  )
}

function search<Entry extends object>(
  text: string | null,
  fields: (keyof Entry)[],
  entries: Entry[],
): Entry[] {
  if (!text) return entries
  const wanted = foldText(text)
  return entries.filter(entry => fields.some(field => foldText(String(entry[field])).includes(wanted)))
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
      const order = collator.compare(String(Reflect.get(left, name)), String(Reflect.get(right, name)))
      if (order !== 0) return field.startsWith('-') ? -order : order
    }
    return 0
  }
  return fields.length > 0 ? entries.toSorted(compare) : entries
}

function readCount(text: string | null, fallback: number): number {
  return text && /^\d+$/.test(text) ? Number(text) : fallback
}
