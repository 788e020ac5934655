// What the releases of the desktop app have brought. A browser has no releases.
import { getBridge } from '@/core/platform/platform'
import type { ChangelogHistory, ChangelogRelease } from '../../../bridge/updates'
import { takeShellAnswer } from './shell-link'

export function fetchChangelogHistory(): Promise<ChangelogHistory | null> {
  const answer = getBridge()?.invoke('changelog:fetch-history')
  return takeShellAnswer(answer, 'Failed to fetch changelog history')
}

/** Of the release that runs. */
export function fetchChangelogForViewing(): Promise<ChangelogRelease | null> {
  const answer = getBridge()?.invoke('changelog:fetch-for-viewing')
  return takeShellAnswer(answer, 'Failed to fetch changelog for viewing')
}
