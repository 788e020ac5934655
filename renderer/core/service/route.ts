// Each request to the service is defined once, as an entry of a route table: `'GET /pbxes/{id}/'` with the types of its
// query, body and response (`answer`). The functions that send requests and the routes of the local service both derive
// their types from it.
import type { ApiResponse } from '../http/api-response'
import { confirmChange, confirmDeletion, hasValues } from '../http/confirm-change'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { unwrapResponse } from '../http/unwrap-response'
import { type ListQueryParams, type ListResponseOptions, type Page, parseListResponse } from './pagination'
import { fillPathTemplate } from './path-template'
import { buildQueryString, type QueryStringOptions } from './query-string'

export type Id = number | string

type Ids<Route> = Route extends `${string}{${string}}${infer Rest}` ? [id: Id, ...Ids<Rest>] : []
type Answer<Entry> = Entry extends { answer: infer Answered } ? Answered : unknown
type Query<Entry> = Entry extends { query: infer Asked }
  ? object extends Asked
    ? [query?: Asked]
    : [query: Asked]
  : never
type Body<Entry> = Entry extends { body: infer Sent } ? [body: Sent] : never

/** The entry type of a list route. A route is a list route if its `answer` is an array or has `results`. */
type Listed<Entry> = Entry extends { answer: infer Answered } ? ItemOf<Answered> : never
type ItemOf<Answered> = Answered extends readonly (infer Item)[]
  ? Item
  : Answered extends { results?: readonly (infer Item)[] }
    ? Item
    : never
type ListRoute<Table> = {
  [Name in keyof Table & string]: [Listed<Table[Name]>] extends [never] ? never : Name
}[keyof Table & string]
type ListQueryOf<Entry> = Entry extends { query: object } ? Query<Entry> : [query?: ListQueryParams]

type DeletionQuery<Entry> = Entry extends { query: object } ? Query<Entry> : []
type PathOf<Route> = Route extends `${string} ${infer Path}` ? Path : never
/** The route that returns a changed record. It is only needed if the path of the change has none. */
type Source<Table, Route> = `GET ${PathOf<Route>}` extends keyof Table ? [] : [keyof Table & `GET ${string}`]

interface RecordOptions<Answered> {
  /** Adds fields that may be missing in the response. */
  complete?: (answer: Answered) => Answered
}

type Operation<Given extends unknown[], Entry> = (
  ...given: [...Given, options?: RequestOptions]
) => Promise<ApiResponse<Answer<Entry>>>

const METHODS: Record<string, keyof ApiTransport> = {
  GET: 'get',
  POST: 'post',
  PUT: 'put',
  PATCH: 'patch',
  DELETE: 'delete',
}

const NOT_FOUND = 404
const CONFIRMATION_TIMEOUT_MS = 10_000

/**
 * Creates functions that send the requests of a route table. They take the ids of the path in order, then the query or
 * body. If `findFault` returns a message for an id, no request is sent and the response is "404 Not Found".
 */
export function createRequestFunctions<Table>(
  transport: ApiTransport,
  findFault: (name: string, id: Id) => string | undefined = () => undefined,
) {
  type Route = keyof Table & string
  type RecordRoute = Exclude<Route, ListRoute<Table>>

  function request<Entry>(
    route: string,
    ids: Id[],
    content: {
      query?: object | undefined
      style?: QueryStringOptions | undefined
      body?: object | undefined
      options: RequestOptions | undefined
    },
  ): Promise<ApiResponse<Answer<Entry>>> {
    const [method = '', template = ''] = route.split(' ')
    const remaining = ids.values()
    let fault: string | undefined
    const path = fillPathTemplate(template, name => {
      const id = remaining.next().value
      if (id !== undefined) fault ??= findFault(name, id)
      return id
    })
    if (fault) {
      const data = { message: fault }
      return Promise.resolve({ ok: false, status: NOT_FOUND, problem: 'CLIENT_ERROR', data })
    }
    const search = buildQueryString(content.query ?? {}, content.style)
    return transport[METHODS[method] ?? 'get'](
      search ? `${path}?${search}` : path,
      content.body,
      content.options,
    )
  }

  return {
    /** Creates a request without query and body. */
    call:
      <Name extends RecordRoute>(
        route: Name,
        { complete }: RecordOptions<Answer<Table[Name]>> = {},
      ): Operation<Ids<Name>, Table[Name]> =>
      async (...given) => {
        const [ids, options] = sort(given)
        return completeRecord(await request(route, ids, { options }), complete)
      },

    /** Creates a request with a query. */
    find:
      <Name extends RecordRoute>(
        route: Name,
        style: QueryStringOptions & RecordOptions<Answer<Table[Name]>> = {},
      ): Operation<[...Ids<Name>, ...Query<Table[Name]>], Table[Name]> =>
      async (...given) => {
        const [ids, query, options] = sort(given)
        return completeRecord(await request(route, ids, { query, style, options }), style.complete)
      },

    /** Creates a request for a list. The response is always a page, even if the service sends an array. */
    list:
      <Name extends ListRoute<Table>>(
        route: Name,
        options: QueryStringOptions & ListResponseOptions<Listed<Table[Name]>> = {},
      ): Operation<[...Ids<Name>, ...ListQueryOf<Table[Name]>], { answer: Page<Listed<Table[Name]>> }> =>
      async (...given) => {
        const [ids, query = {}, requestOptions] = sort(given)
        const { offset }: ListQueryParams = query
        return parseListResponse(
          await request(route, ids, { query, style: options, options: requestOptions }),
          options,
          offset,
        )
      },

    /** Creates a request with a body. */
    send:
      <Name extends Route>(route: Name): Operation<[...Ids<Name>, ...Body<Table[Name]>], Table[Name]> =>
      (...given) => {
        const [ids, body, options] = sort(given)
        return request(route, ids, { body, options })
      },

    /**
     * Creates a request that sets values of a record. If its response is lost, the record is read from `source` to find
     * out whether it was changed. `source` takes the last ids of the path.
     */
    save:
      <Name extends Route & `${'PATCH' | 'PUT'} ${string}`>(
        route: Name,
        ...[source]: Source<Table, Name>
      ): Operation<[...Ids<Name>, ...Body<Table[Name]>], Table[Name]> =>
      (...given) => {
        const [ids, body, options] = sort(given)
        const sourceRoute = source ?? route.replace(/^\w+/, 'GET')
        const sourceIds = ids.slice(-sourceRoute.split('{').length + 1)
        return confirmChange(
          () => request(route, ids, { body, options }),
          async () => {
            const options = { timeout: CONFIRMATION_TIMEOUT_MS }
            const stored = unwrapResponse(await request<Table[Name]>(sourceRoute, sourceIds, { options }))
            return hasValues(stored, body) ? stored : undefined
          },
        )
      },

    /** Creates a request that deletes a record. If its response is lost, it is repeated. */
    remove:
      <Name extends Route & `DELETE ${string}`>(
        route: Name,
      ): ((...given: [...Ids<Name>, ...DeletionQuery<Table[Name]>]) => Promise<ApiResponse<unknown>>) =>
      (...given) => {
        const [ids, query] = sort(given)
        return confirmDeletion(options => request(route, ids, { query, options }))
      },
  }
}

/** Adds missing fields to the response. Null counts as an empty record, text as an error. */
function completeRecord<Answered>(
  response: ApiResponse<Answered>,
  complete: ((answer: Answered) => Answered) | undefined,
): ApiResponse<Answered> {
  if (!response.ok || !complete) return response
  if (typeof response.data !== 'object') return { ...response, ok: false, problem: 'UNKNOWN_ERROR' }
  return { ...response, data: complete({ ...response.data }) }
}

function sort(given: readonly unknown[]): [ids: Id[], ...others: (object | undefined)[]] {
  const ids = given.filter(value => typeof value === 'string' || typeof value === 'number')
  const others = given.slice(ids.length)
  return [ids, ...others.map(value => (typeof value === 'object' && value ? value : undefined))]
}
