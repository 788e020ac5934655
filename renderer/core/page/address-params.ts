import { useLayoutEffect } from 'react'
import { type Location, type NavigateOptions, useLocation, useNavigate, useSearchParams } from 'react-router'

/** What the window's address was at last, and what has been written into it since. */
let latest: { location?: Location; params: URLSearchParams } = { params: new URLSearchParams() }

/**
 * The parameters of the page's address, and a function that changes them. On a busy machine the page follows its
 * address late: a change goes on from what was written last, by whichever part of the page, or one undoes another.
 */
export function useAddressParams() {
  const location = useLocation()
  const [params] = useSearchParams()
  const navigate = useNavigate()
  useLayoutEffect(() => {
    if (latest.location !== location) latest = { location, params }
  }, [location, params])
  const changeParams = (change: (params: URLSearchParams) => URLSearchParams, options?: NavigateOptions) => {
    const next = change(latest.params)
    // The same address again is not worth a step back.
    if (next.toString() === latest.params.toString()) return
    latest = { ...latest, params: next }
    navigate({ search: next.toString(), hash: location.hash }, options)
  }
  return [params, changeParams] as const
}
