import type { Manifest } from '../manifest'

/** A partner's edition has a bucket of its own, or none: it must never become the standard edition. */
export function findBucket(manifest: Manifest, usual: string): string | undefined {
  const extra = manifest.build?.extraMetadata
  const partner = manifest.partnerId || extra?.partnerId
  if (!partner) return usual
  return manifest.partnerBucket || extra?.partnerBucket || (partner === 'default' ? usual : undefined)
}
