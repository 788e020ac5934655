import type { ApiTransport } from '../http/transport'
import { fillPathTemplate } from './path-template'

type PathParameters = Record<string, string | number | undefined>

/** Creates a client for a path: `createPathTemplateClient(transport)('/pbxes/{id}')({ id }).get()`. */
export const createPathTemplateClient =
  (transport: ApiTransport) => (template: string) => (parameters?: PathParameters) => {
    const path = parameters ? fillPathTemplate(template, name => parameters[name]) : template
    return {
      get: <Answer>(query?: object) => transport.get<Answer>(path, query),
      post: <Answer>(body?: unknown) => transport.post<Answer>(path, body),
      put: <Answer>(body?: unknown) => transport.put<Answer>(path, body),
      patch: <Answer>(body?: unknown) => transport.patch<Answer>(path, body),
      delete: <Answer>(query?: object) => transport.delete<Answer>(path, query),
    }
  }
