import { useLayoutEffect } from 'react'
import { type Location, type NavigateOptions, useLocation, useNavigate, useSearchParams } from 'react-router'

/** The latest rendered location, and its parameters with all changes since. */
let latest: { location?: Location; params: URLSearchParams } = { params: new URLSearchParams() }

/**
 * Returns the query parameters of the URL and a function that changes them. On a slow computer, the page renders long
 * after a change. Each change is based on the latest parameters, so that components don't undo each other's changes.
 */
export function useSearchParamsState() {
  const location = useLocation()
  const [params] = useSearchParams()
  const navigate = useNavigate()
  useLayoutEffect(() => {
    if (latest.location !== location) latest = { location, params }
  }, [location, params])
  const changeParams = (change: (params: URLSearchParams) => URLSearchParams, options?: NavigateOptions) => {
    const next = change(latest.params)
    // An unchanged URL must not add an entry to the browser's history.
    if (next.toString() === latest.params.toString()) return
    latest = { ...latest, params: next }
    navigate({ search: next.toString(), hash: location.hash }, options)
  }
  return [params, changeParams] as const
}
