// Reads files from the bucket that contains the releases of this edition.
import { net } from 'electron'
import { deployment, manifest } from '../installation'
import { findUpdateBucketName } from './edition-bucket'

/** A request that isn't complete after this time is aborted. */
const REQUEST_TIMEOUT_MS = 15_000

const { endpoint, region, bucket: defaultBucket } = deployment.updates

export const updateBucketName = findUpdateBucketName(manifest, defaultBucket)

/** Returns the feed of a channel in the format of the update library. */
export function getUpdateFeed(folder: string) {
  return (
    updateBucketName &&
    ({ provider: 's3', endpoint, region, bucket: updateBucketName, path: folder } as const)
  )
}

export function getFileUrl(name: string): string | undefined {
  return (
    updateBucketName && `${endpoint}/${updateBucketName}/${name.split('/').map(encodeURIComponent).join('/')}`
  )
}

export async function fetchStatusAndText(address: string): Promise<{ status: number; text: string }> {
  const response = await net.fetch(address, {
    cache: 'no-store',
    signal: AbortSignal.timeout(REQUEST_TIMEOUT_MS),
  })
  return { status: response.status, text: await response.text() }
}
