import type { ApiResponse } from './api-response'

interface TransferProgress {
  loaded: number
  total?: number | undefined
}

export interface RequestOptions {
  signal?: AbortSignal | undefined
  /** Sent in addition to the headers of the client. Replace those with the same name. */
  headers?: Record<string, string> | undefined
  /** In milliseconds. 0 means no time limit. */
  timeout?: number | undefined
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer' | undefined
  onUploadProgress?: ((progress: TransferProgress) => void) | undefined
  onDownloadProgress?: ((progress: TransferProgress) => void) | undefined
  /** The body, for methods without a `body` parameter, such as `delete`. */
  data?: unknown
}

/** The HTTP methods for requests to the service. */
export interface ApiTransport {
  get<Body>(url: string, params?: object, options?: RequestOptions): Promise<ApiResponse<Body>>
  post<Body>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Body>>
  put<Body>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Body>>
  patch<Body>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Body>>
  delete<Body>(url: string, params?: object, options?: RequestOptions): Promise<ApiResponse<Body>>
}
