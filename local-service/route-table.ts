// How routes are written and found: `'GET /users/{id}/roles/': ({ parameter }) => …`.
import type { Person } from './seed'

/** The names in the braces of a path. */
type ParameterOf<Path extends string> = Path extends `${string}{${infer Name}}${infer Rest}`
  ? Name | ParameterOf<Rest>
  : never

/** One request, as a route reads it. */
export interface Call<Parameter extends string = string> {
  parameter: (name: Parameter) => string
  address: URL
  body: unknown
}

interface SignedInCall<Parameter extends string = string> extends Call<Parameter> {
  person: Person
}

/** A route answers signed-in people only, unless it is written `{ withoutToken: … }`. */
type Route<Parameter extends string = string> =
  ((call: SignedInCall<Parameter>) => unknown) | { withoutToken: (call: Call<Parameter>) => unknown }

/** What a route throws to answer with anything but 200. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: { message: string; [field: string]: unknown },
  ) {
    super(body.message)
  }
}

/** Keeps the names of the routes as types, and gives each route the parameters that stand in its path. */
export function defineRoutes<Name extends string>(
  routes: { [Key in Name]: Route<ParameterOf<Key>> },
): {
  [Key in Name]: Route
} {
  return routes
}

export interface FoundRoute {
  name: string
  route: Route
  parameter: (name: string) => string
}

/** Where `/extensions/select/` and `/extensions/{id}/` both fit, the one with fewer parameters answers. */
export function createRouteFinder(
  routes: Record<string, Route>,
): (method: string, path: string) => FoundRoute | undefined {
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
