import type { ComponentType } from 'react'
import { ResourceErrorBoundary } from './resource-error-boundary'

export const errorPage = { errorElement: <ResourceErrorBoundary /> }

/** For the route of a page whose script is fetched when it is first opened. */
export function fetchPage(load: () => Promise<ComponentType>) {
  return {
    // In place of a page whose script cannot be fetched the router shows nothing at all: its error pages are for what
    // fails while it is drawn. So that is where it fails here.
    lazy: () =>
      load().then(
        Component => ({ Component }),
        (failure: unknown) => ({ element: <MissingPage failure={failure} /> }),
      ),
    ...errorPage,
  }
}

function MissingPage({ failure }: { failure: unknown }): never {
  throw failure
}
