// Stores the page of a link to another PBX until the user has switched to that PBX.
import type { Path } from 'react-router'

interface LinkedPage {
  pbxId: number
  path: Path
}

let linkedPage: LinkedPage | undefined

export function storePageToOpenAfterPbxSwitch(page: LinkedPage): void {
  linkedPage = page
}

export function clearPageToOpenAfterPbxSwitch(page: LinkedPage): void {
  if (linkedPage === page) linkedPage = undefined
}

/** Deletes the stored page, and returns it if it belongs to the PBX that the user has switched to. */
export function consumePageToOpenAfterPbxSwitch(pbxId: number): Path | undefined {
  const path = linkedPage?.pbxId === pbxId ? linkedPage.path : undefined
  linkedPage = undefined
  return path
}
