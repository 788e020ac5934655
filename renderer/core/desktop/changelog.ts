// Release notes of the desktop app. They are null in a browser and after an error.
import { getShellBridge } from '@/core/platform/platform'
import type { ChangelogHistory, ChangelogRelease } from '../../../bridge/updates'
import { waitForShellResponseOrNull } from './shell-link'

export function fetchChangelogHistory(): Promise<ChangelogHistory | null> {
  const response = getShellBridge()?.invoke('changelog:fetch-history')
  return waitForShellResponseOrNull(response, 'Failed to fetch changelog history')
}

/** Fetches the release notes of the running release. */
export function fetchChangelogForViewing(): Promise<ChangelogRelease | null> {
  const response = getShellBridge()?.invoke('changelog:fetch-for-viewing')
  return waitForShellResponseOrNull(response, 'Failed to fetch changelog for viewing')
}
