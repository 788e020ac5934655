/*
 * Wraps an axios instance so that requests return a result with `ok` instead of throwing. The
 * methods for GET, POST and the others pass through `send`, which turns a response into a success
 * and an error into a failure with a reason. A web page in place of data counts as a failure even
 * with status 200. Interceptors that are added to `requester` run inside `send`, so what they
 * throw becomes a failed result too.
 */
import axios, {
  AxiosHeaders,
  type AxiosInstance,
  type AxiosRequestConfig,
  type AxiosResponse,
  isAxiosError,
  isCancel,
} from 'axios'
import { getAppKind, getAppVersion } from '@/core/platform/platform'
import type { ApiFailureReason, ApiResponse, ResponseHeaders } from './api-response'
import type { ApiTransport, RequestOptions } from './transport'

export interface HttpClientOptions {
  baseURL: string
  /** In milliseconds. By default, requests have no time limit. */
  timeout?: number
  /**
   * Added to the JSON headers, and replaces those of the same name.
   */
  headers?: Record<string, string>
  /** Whether requests contain headers with the name and version of the app. */
  sendsAppVersion?: boolean
}

export interface HttpClient extends ApiTransport {
  /** The axios instance, for adding interceptors. */
  requester: AxiosInstance
}

const JSON_HEADERS = { 'Content-Type': 'application/json', Accept: 'application/json' }

export function createHttpClient({
  baseURL,
  timeout = 0,
  headers,
  sendsAppVersion = true,
}: HttpClientOptions): HttpClient {
  const requester = axios.create({ baseURL, timeout, headers: { ...JSON_HEADERS, ...headers } })
  requester.interceptors.request.use(config => {
    // The browser sets the content type of form data, including the boundary.
    if (config.data instanceof FormData) config.headers.delete('Content-Type')
    return config
  })

  const setHeader = (name: string, value: string) => {
    // Axios merges the defaults when a request starts, so this affects later requests only.
    requester.defaults.headers.common[name] = value
  }
  if (sendsAppVersion) {
    // Not awaited, so the client can be used at once. Requests that start before the version is
    // known go out without these headers.
    getAppVersion().then(
      version => {
        setHeader('x-vantri-app', getAppKind())
        setHeader('x-vantri-app-version', version)
      },
      () => {}, // Without a version, requests don't contain the headers.
    )
  }

  const send = async <Body>(request: AxiosRequestConfig, options: RequestOptions = {}) => {
    try {
      // The options come last and win over the request. An undefined one would also overwrite a
      // value of the same name, so `{ timeout: undefined, signal }` is reduced to `{ signal }`.
      const response = await requester.request({ ...request, ...removeUndefinedOptions(options) })
      return isWebPage(response) ? toWebPageFailure(response) : toSuccess<Body>(response)
    } catch (error) {
      return toFailure(error)
    }
  }
  return {
    requester,
    get: (url, params, options) => send({ method: 'get', url, params }, options),
    post: (url, data, options) => send({ method: 'post', url, data }, options),
    put: (url, data, options) => send({ method: 'put', url, data }, options),
    patch: (url, data, options) => send({ method: 'patch', url, data }, options),
    // The second argument is sent as the query, as with `get`, and not as a body.
    delete: (url, params, options) => send({ method: 'delete', url, params }, options),
  }
}

function removeUndefinedOptions(options: RequestOptions): AxiosRequestConfig {
  return Object.fromEntries(Object.entries(options).filter(([, value]) => value !== undefined))
}

function toSuccess<Body>(response: AxiosResponse): ApiResponse<Body> {
  return { ok: true, data: readBody(response), status: response.status, headers: readHeaders(response) }
}

/**
 * Returns whether the response is a web page from something between the app and the service, such as the sign-in page
 * of a network. Empty responses don't count, because many servers send them with the type HTML too.
 */
function isWebPage({ headers, data, config }: AxiosResponse): boolean {
  // Axios leaves a body as text if it can't be parsed as JSON. Callers that set a response type
  // may want HTML, so their responses are left alone.
  const isText = !config.responseType && typeof data === 'string' && data !== ''
  return isText && /^text\/html\b/i.test(String(headers['content-type']))
}

function toWebPageFailure(response: AxiosResponse): ApiResponse<never> {
  const { status } = response
  // Keeps the status, which may be 200, so callers must go by `ok`. The reason isn't
  // `CLIENT_ERROR`, so `is4xxError` doesn't take the page for a rejection by the service.
  return { ok: false, data: null, status, headers: readHeaders(response), problem: 'UNKNOWN_ERROR' }
}

function toFailure(error: unknown): ApiResponse<never> {
  // Errors without a response, including those that aren't from axios, result in status 0, no data
  // and no headers.
  const response = isAxiosError(error) ? error.response : undefined
  return {
    ok: false,
    data: readBody(response),
    status: response?.status ?? 0,
    headers: readHeaders(response),
    problem: classifyError(error),
  }
}

function readBody(response: AxiosResponse | undefined) {
  // An empty body arrives as an empty text and becomes null. Other values such as 0 and false are
  // kept.
  return response?.data === '' ? null : (response?.data ?? null)
}

function readHeaders(response: AxiosResponse | undefined): ResponseHeaders {
  // The argument `true` joins the values of a repeated header to one text, as `ResponseHeaders`
  // requires.
  return response?.headers instanceof AxiosHeaders ? response.headers.toJSON(true) : {}
}

function classifyError(error: unknown): ApiFailureReason {
  // Must come first, because axios marks its cancel errors as axios errors too. They would
  // otherwise end up as `UNKNOWN_ERROR`.
  if (isCancel(error)) return 'CANCEL_ERROR'
  if (!isAxiosError(error)) return 'UNKNOWN_ERROR'
  if (error.message === 'Network Error') return 'NETWORK_ERROR'
  switch (error.code) {
    case 'ECONNABORTED':
      return 'TIMEOUT_ERROR'
    case 'ENOTFOUND':
    case 'ECONNREFUSED':
    case 'ECONNRESET':
      return 'CONNECTION_ERROR'
    default:
      // Error responses have other codes, so their status decides: 404 gives `CLIENT_ERROR` and
      // 503 gives `SERVER_ERROR`. Without a response, 0 gives `UNKNOWN_ERROR`.
      return classifyStatus(error.response?.status ?? 0)
  }
}

function classifyStatus(status: number): ApiFailureReason {
  if (status >= 400 && status <= 499) return 'CLIENT_ERROR'
  if (status >= 500 && status <= 599) return 'SERVER_ERROR'
  return 'UNKNOWN_ERROR'
}
