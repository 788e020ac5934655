import type { ComponentType } from 'react'
import { ResourceErrorBoundary } from './resource-error-boundary'

export const errorBoundaryRouteOptions = { errorElement: <ResourceErrorBoundary /> }

/** Returns the properties of a route whose script is loaded when it first opens. */
export function fetchPage(load: () => Promise<ComponentType>) {
  return {
    // If `lazy` rejected, the router would render nothing, because error pages only handle errors during rendering. So
    // the error is thrown while `MissingPage` renders.
    lazy: () =>
      load().then(
        Component => ({ Component }),
        (error: unknown) => ({ element: <MissingPage error={error} /> }),
      ),
    ...errorBoundaryRouteOptions,
  }
}

function MissingPage({ error }: { error: unknown }): never {
  throw error
}
