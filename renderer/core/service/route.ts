// Each request to the service is defined once, as an entry of a route table: `'GET /pbxes/{id}/'` with the types of its
// query, body and response. The functions that send requests and the routes of the local service both derive their
// types from it.
import type { ApiResponse } from '../http/api-response'
import {
  matchesSentValues,
  sendAndRepeatIfLost,
  sendChangeAndRetryIfLost,
  sendDeletionAndRetryIfLost,
} from '../http/retry-lost-request'
import type { ApiTransport, RequestOptions } from '../http/transport'
import { unwrapResponse } from '../http/unwrap-response'
import { type ListParsingOptions, type ListQueryParams, type Page, parseListResponse } from './pagination'
import { fillPathTemplate } from './path-template'
import { buildQueryString, type QueryStringOptions } from './query-string'

export type Id = number | string

type IdArguments<Route> = Route extends `${string}{${string}}${infer Rest}`
  ? [id: Id, ...IdArguments<Rest>]
  : []
type ResponseBody<Entry> = Entry extends { response: infer Body } ? Body : unknown
type QueryArguments<Entry> = Entry extends { query: infer Query }
  ? object extends Query
    ? [query?: Query]
    : [query: Query]
  : never
type OptionalBodyArguments<Entry> = Entry extends { body: infer Body } ? [body: Body] : []
type BodyArguments<Entry> = Entry extends { body: infer Body } ? [body: Body] : never

/** The entry type of a list route. A route is a list route if its `response` is an array or has `results`. */
type ListItem<Entry> = Entry extends { response: infer Body } ? ItemOf<Body> : never
type ItemOf<Body> = Body extends readonly (infer Item)[]
  ? Item
  : Body extends { results?: readonly (infer Item)[] }
    ? Item
    : never
type ListRoute<Table> = {
  [Name in keyof Table & string]: [ListItem<Table[Name]>] extends [never] ? never : Name
}[keyof Table & string]
type ListQueryArguments<Entry> = Entry extends { query: object }
  ? QueryArguments<Entry>
  : [query?: ListQueryParams]

type DeletionQueryArguments<Entry> = Entry extends { query: object } ? QueryArguments<Entry> : []
type PathOf<Route> = Route extends `${string} ${infer Path}` ? Path : never
/** The route that reads a changed record. Only needed if there is no GET route with the path of the change. */
type SourceArguments<Table, Route> = `GET ${PathOf<Route>}` extends keyof Table
  ? []
  : [keyof Table & `GET ${string}`]

interface RecordOptions<Body> {
  /** Adds fields that may be missing in the response. */
  complete?: (body: Body) => Body
}

type RequestFunction<Arguments extends unknown[], Entry> = (
  ...args: [...Arguments, options?: RequestOptions]
) => Promise<ApiResponse<ResponseBody<Entry>>>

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
 * Returns functions that create a request function for a route of the table: `call('GET /pbxes/{id}/')`. A request
 * function takes the ids of the path in order, then the query or body. If `getIdError` returns a message for an id, no
 * request is sent and the response is "404 Not Found".
 */
export function createRequestBuilders<Table>(
  transport: ApiTransport,
  getIdError: (name: string, id: Id) => string | undefined = () => undefined,
) {
  type Route = keyof Table & string
  type RecordRoute = Exclude<Route, ListRoute<Table>>

  function request<Entry>(
    route: string,
    ids: Id[],
    content: {
      query?: object | undefined
      queryOptions?: QueryStringOptions | undefined
      body?: object | undefined
      options: RequestOptions | undefined
    },
  ): Promise<ApiResponse<ResponseBody<Entry>>> {
    const [method = '', template = ''] = route.split(' ')
    const remaining = ids.values()
    let idError: string | undefined
    const path = fillPathTemplate(template, name => {
      const id = remaining.next().value
      if (id !== undefined) idError ??= getIdError(name, id)
      return id
    })
    if (idError) {
      const data = { message: idError }
      return Promise.resolve({ ok: false, status: NOT_FOUND, problem: 'CLIENT_ERROR', data })
    }
    const search = buildQueryString(content.query ?? {}, content.queryOptions)
    return transport[METHODS[method] ?? 'get'](
      search ? `${path}?${search}` : path,
      content.body,
      content.options,
    )
  }

  return {
    /** Creates a function that sends a request without query and body. */
    call:
      <Name extends RecordRoute>(
        route: Name,
        { complete }: RecordOptions<ResponseBody<Table[Name]>> = {},
      ): RequestFunction<IdArguments<Name>, Table[Name]> =>
      async (...args) => {
        const [ids, options] = splitArguments(args)
        return completeRecord(await request(route, ids, { options }), complete)
      },

    /** Creates a function that sends a request with a query. */
    find:
      <Name extends RecordRoute>(
        route: Name,
        queryOptions: QueryStringOptions & RecordOptions<ResponseBody<Table[Name]>> = {},
      ): RequestFunction<[...IdArguments<Name>, ...QueryArguments<Table[Name]>], Table[Name]> =>
      async (...args) => {
        const [ids, query, options] = splitArguments(args)
        return completeRecord(
          await request(route, ids, { query, queryOptions, options }),
          queryOptions.complete,
        )
      },

    /** Creates a function that requests a list. It returns a page, even if the service sends an array. */
    list:
      <Name extends ListRoute<Table>>(
        route: Name,
        options: QueryStringOptions & ListParsingOptions<ListItem<Table[Name]>> = {},
      ): RequestFunction<
        [...IdArguments<Name>, ...ListQueryArguments<Table[Name]>],
        { response: Page<ListItem<Table[Name]>> }
      > =>
      async (...args) => {
        const [ids, query = {}, requestOptions] = splitArguments(args)
        const { offset }: ListQueryParams = query
        return parseListResponse(
          await request(route, ids, { query, queryOptions: options, options: requestOptions }),
          options,
          offset,
        )
      },

    /** Creates a function that sends a request with a body. */
    send:
      <Name extends Route>(
        route: Name,
      ): RequestFunction<[...IdArguments<Name>, ...BodyArguments<Table[Name]>], Table[Name]> =>
      (...args) => {
        const [ids, body, options] = splitArguments(args)
        return request(route, ids, { body, options })
      },

    /**
     * Creates a function that sets values of a record. If the response is lost, it reads the record from `source`, and
     * repeats the request if the record wasn't changed. `source` takes the last ids of the path.
     */
    save:
      <Name extends Route & `${'PATCH' | 'PUT'} ${string}`>(
        route: Name,
        ...[source]: SourceArguments<Table, Name>
      ): RequestFunction<[...IdArguments<Name>, ...BodyArguments<Table[Name]>], Table[Name]> =>
      (...args) => {
        const [ids, body, options] = splitArguments(args)
        const sourceRoute = source ?? route.replace(/^\w+/, 'GET')
        const sourceIds = ids.slice(-sourceRoute.split('{').length + 1)
        return sendChangeAndRetryIfLost(
          () => request(route, ids, { body, options }),
          async () => {
            const options = { timeout: CONFIRMATION_TIMEOUT_MS }
            const stored = unwrapResponse(await request<Table[Name]>(sourceRoute, sourceIds, { options }))
            return matchesSentValues(stored, body) ? stored : undefined
          },
        )
      },

    /**
     * Creates a function that sends a request with a body, if the route has one. If the response is lost, it repeats the
     * request, which must therefore set the same values every time.
     */
    repeat:
      <Name extends Route>(
        route: Name,
      ): RequestFunction<[...IdArguments<Name>, ...OptionalBodyArguments<Table[Name]>], Table[Name]> =>
      (...args) => {
        const [ids, body, options] = splitArguments(args)
        return sendAndRepeatIfLost(() => request(route, ids, { body, options }))
      },

    /** Creates a function that deletes a record. If the response is lost, it repeats the request. */
    remove:
      <Name extends Route & `DELETE ${string}`>(
        route: Name,
      ): ((
        ...args: [...IdArguments<Name>, ...DeletionQueryArguments<Table[Name]>]
      ) => Promise<ApiResponse<unknown>>) =>
      (...args) => {
        const [ids, query] = splitArguments(args)
        return sendDeletionAndRetryIfLost(options => request(route, ids, { query, options }))
      },
  }
}

/** Adds missing fields to the response. Null counts as an empty record, text as an error. */
function completeRecord<Body>(
  response: ApiResponse<Body>,
  complete: ((body: Body) => Body) | undefined,
): ApiResponse<Body> {
  if (!response.ok || !complete) return response
  if (typeof response.data !== 'object') return { ...response, ok: false, problem: 'UNKNOWN_ERROR' }
  return { ...response, data: complete({ ...response.data }) }
}

function splitArguments(args: readonly unknown[]): [ids: Id[], ...others: (object | undefined)[]] {
  const ids = args.filter(value => typeof value === 'string' || typeof value === 'number')
  const others = args.slice(ids.length)
  return [ids, ...others.map(value => (typeof value === 'object' && value ? value : undefined))]
}
