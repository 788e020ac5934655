// Fetches the changelog of the current channel for the pages, which have no access to the bucket.
import type { ChangelogHistory, ChangelogRelease } from '../../bridge/updates'
import { version } from '../installation'
import { fetchStatusAndText, getFileUrl } from './bucket'
import { getCurrentChannel } from './release-channels'

export function fetchChangelogHistory(): Promise<ChangelogHistory | null> {
  return fetchNotes('history.json')
}

export async function fetchRunningVersionChangelog(): Promise<ChangelogRelease | null> {
  const name = `v${version}`
  // The version becomes part of a file name, so other forms are refused before a request: 1.1.4
  // and 1.1.4-beta pass, 1.1.4-beta.2 doesn't.
  if (/^v\d+\.\d+\.\d+(-[a-z\d]+)?$/i.test(name)) return fetchNotes(`${name}.json`)
  console.log('Invalid version format:', name)
  return null
}

/**
 * Resolves to null without a bucket, on a status outside 200 to 299, after a failed request and
 * for invalid JSON. Both exported functions therefore have a single result for "no changelog".
 */
async function fetchNotes(file: string) {
  // An empty channel name falls back to the `prod` folder.
  const address = getFileUrl(`${getCurrentChannel() || 'prod'}/changelog/${file}`)
  if (!address) {
    console.log('Skipping changelog fetch: no valid bucket configured')
    return null
  }
  try {
    const { status, text } = await fetchStatusAndText(address)
    if (status >= 200 && status < 300) return JSON.parse(text)
    console.log(`No changelog found at ${address} (HTTP ${status})`)
  } catch (error) {
    console.log('Error fetching changelog:', error)
  }
  return null
}
