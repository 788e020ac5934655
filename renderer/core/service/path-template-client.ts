import type { ApiTransport } from '../http/transport'
import { fillPathTemplate } from './path-template'

type PathParameters = Record<string, string | number | undefined>

/** Creates a client for a path: `createPathTemplateClient(transport)('/pbxes/{id}')({ id }).get()`. */
export const createPathTemplateClient =
  (transport: ApiTransport) => (template: string) => (parameters?: PathParameters) => {
    const path = parameters ? fillPathTemplate(template, name => parameters[name]) : template
    return {
      get: <Body>(query?: object) => transport.get<Body>(path, query),
      post: <Body>(body?: unknown) => transport.post<Body>(path, body),
      put: <Body>(body?: unknown) => transport.put<Body>(path, body),
      patch: <Body>(body?: unknown) => transport.patch<Body>(path, body),
      delete: <Body>(query?: object) => transport.delete<Body>(path, query),
    }
  }
