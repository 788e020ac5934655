import type { ApiTransport } from '../http/transport'

/** Wraps a transport so that it adds a prefix to all paths. */
export function createPrefixedClient(transport: ApiTransport, prefix: string): ApiTransport {
  return {
    get: (path, params, options) => transport.get(prefix + path, params, options),
    post: (path, body, options) => transport.post(prefix + path, body, options),
    put: (path, body, options) => transport.put(prefix + path, body, options),
    patch: (path, body, options) => transport.patch(prefix + path, body, options),
    delete: (path, params, options) => transport.delete(prefix + path, params, options),
  }
}
