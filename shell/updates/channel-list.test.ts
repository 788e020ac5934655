/*
 * Tests how the text of a channel list is accepted or rejected, and which bucket a manifest leads
 * to.
 */
import { expect, it } from 'vitest'
import { parseChannelList } from './channel-list'
import { findUpdateBucketName } from './edition-bucket'

// One bad channel rejects the whole list: in the last text, `prod` is valid but `beta` has an
// empty folder.
it.each(['{}', '[]', 'null', '7', '{"prod":{}}', '{"prod":{"s3Path":"prod"},"beta":{"s3Path":""}}'])(
  'rejects %s as a list of channels',
  text => expect(parseChannelList(text)).toBeUndefined(),
)

it('uses the key of an entry as the name of the channel', () => {
  const list = parseChannelList(
    '{"beta":{"s3Path":"b","name":"other","displayName":null},"prod":{"s3Path":"p","displayName":"P"}}',
  )
  expect([...(list?.values() ?? [])]).toEqual([
    { name: 'beta', displayName: 'beta', s3Path: 'b' },
    { name: 'prod', displayName: 'P', s3Path: 'p' },
  ])
})

// A bucket in the manifest counts only together with a partner, so the second case still gets the
// usual one.
it.each([
  [{}, 'usual'],
  [{ partnerBucket: 'own' }, 'usual'],
  [{ partnerId: 'default' }, 'usual'],
  [{ partnerId: 'default', partnerBucket: 'own' }, 'own'],
  [{ partnerId: 'morvane' }, undefined],
  [{ build: { extraMetadata: { partnerId: 'morvane', partnerBucket: 'own' } } }, 'own'],
])('finds the bucket of the edition %j', (manifest, bucket) => {
  expect(findUpdateBucketName(manifest, 'usual')).toBe(bucket)
})
