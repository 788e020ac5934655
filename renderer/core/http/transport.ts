import type { ApiResponse } from './api-response'

interface TransferProgress {
  loaded: number
  total?: number | undefined
}

export interface RequestOptions {
  signal?: AbortSignal | undefined
  /** Merged over the client's own. */
  headers?: Record<string, string> | undefined
  /** In milliseconds; 0 waits for ever. */
  timeout?: number | undefined
  responseType?: 'json' | 'text' | 'blob' | 'arraybuffer' | undefined
  onUploadProgress?: ((progress: TransferProgress) => void) | undefined
  onDownloadProgress?: ((progress: TransferProgress) => void) | undefined
  /** A body where the method has no argument for one, as in DELETE. */
  data?: unknown
}

/** The five methods through which everything reaches the service. */
export interface ApiTransport {
  get<Answer>(url: string, params?: object, options?: RequestOptions): Promise<ApiResponse<Answer>>
  post<Answer>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Answer>>
  put<Answer>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Answer>>
  patch<Answer>(url: string, body?: unknown, options?: RequestOptions): Promise<ApiResponse<Answer>>
  delete<Answer>(url: string, params?: object, options?: RequestOptions): Promise<ApiResponse<Answer>>
}
