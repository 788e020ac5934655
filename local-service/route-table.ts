// How routes are written and found: `'GET /users/{id}/roles/': ({ parameter }) => …`.
import type { ServiceRoutes } from '@/core/service/api-families'
import type { Person } from './seed'

/** The names in the braces of a path. */
type ParameterOf<Path> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | ParameterOf<Rest>
  : never
type FieldOf<Entry> = Entry extends { body: infer Body }
  ? Body extends FormData
    ? string
    : keyof Body & string
  : never
type AnswerOf<Entry> = Entry extends { answer: infer Answer } ? Answer : unknown

/** One request, as a route reads it. */
export interface Call<Parameter extends string = string, Field extends string = string> {
  parameter: (name: Parameter) => string
  /** A text of the body; without it the request is refused. */
  text: (field: Field) => string
  /** Whatever the body has there: of a form with files a list of them. */
  read: (field: Field) => unknown
  /** The whole, where it is a list. */
  body: unknown
  address: URL
}

interface SignedInCall<Parameter extends string, Field extends string> extends Call<Parameter, Field> {
  person: Person
}

/** A route answers signed-in people only, unless it is written `{ withoutToken: … }`. */
type Route<Parameter extends string = string, Field extends string = string, Answer = unknown> =
  | ((call: SignedInCall<Parameter, Field>) => Answer | Promise<Answer>)
  | { withoutToken: (call: Call<Parameter, Field>) => Answer | Promise<Answer> }

export type RouteName = keyof ServiceRoutes

/** The body of a route's usual response. */
export type ResponseBody<Name extends RouteName> = AnswerOf<ServiceRoutes[Name]>

export type Routes = { [Name in RouteName]?: Route }

/** What a route throws to answer with anything but 200. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: { message?: string; [field: string]: unknown },
  ) {
    super(body.message)
  }
}

/** Holds each route to what its callers send and expect. */
export function defineRoutes<Name extends RouteName>(
  routes: {
    [Key in Name]: Route<ParameterOf<Key>, FieldOf<ServiceRoutes[Key]>, ResponseBody<Key>>
  },
): { [Key in Name]: Route } {
  return routes
}

export interface FoundRoute {
  name: string
  route: Route
  parameter: (name: string) => string
}

/** Where `/extensions/select/` and `/extensions/{id}/` both fit, the one with fewer parameters answers. */
export function createRouteFinder(routes: Routes): (method: string, path: string) => FoundRoute | undefined {
  const entries = Object.entries(routes)
    .map(([name, route]) => ({ name, route, pattern: toPattern(name) }))
    .toSorted((left, right) => left.name.split('{').length - right.name.split('{').length)
  return (method, path) => {
    for (const { name, route, pattern } of entries) {
      const match = pattern.exec(`${method} ${path}`)
      if (match) return { name, route, parameter: key => decodeURIComponent(match.groups?.[key] ?? '') }
    }
    return undefined
  }
}

function toPattern(name: string): RegExp {
  return new RegExp(`^${name.replaceAll('.', '\\.').replace(/\{(\w+)\}/g, '(?<$1>[^/]+)')}$`)
}
