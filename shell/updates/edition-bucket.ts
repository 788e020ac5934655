import type { PackageManifest } from '../package-manifest'

/**
 * Returns the name of the bucket with the releases of this edition. A partner's edition without a bucket gets no
 * updates: those of the default bucket would turn it into the standard edition.
 */
export function findUpdateBucketName(manifest: PackageManifest, defaultBucket: string): string | undefined {
  const extra = manifest.build?.extraMetadata
  const partner = manifest.partnerId || extra?.partnerId
  if (!partner) return defaultBucket
  return manifest.partnerBucket || extra?.partnerBucket || (partner === 'default' ? defaultBucket : undefined)
}
