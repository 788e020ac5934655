// The releases of the desktop app and of the web app, and the email subscriptions for them.
import program from '../../package.json' with { type: 'json' }
import type { ReleaseEmailSubscription } from '../../renderer/core/service/release-emails'
import type { ControlPageCommands, ServiceContext } from '../record-types'
import { ReleaseBucket } from '../releases/release-bucket'
import { defineRoutes } from '../route-table'

export default function releases({ now }: ServiceContext) {
  const bucket = new ReleaseBucket(now)
  // A run from source uses the last of these channels.
  for (const channel of ['prod', 'beta', 'dev']) bucket.release(program.version, { channel })
  const web: { version?: string } = {}
  const subscriptions = new Map<number, ReleaseEmailSubscription[]>()

  const subscribe = (person: { id: number }, subscription: ReleaseEmailSubscription) => {
    const { partner_id, channel } = subscription
    const others = (subscriptions.get(person.id) ?? []).filter(
      other => other.partner_id !== partner_id || other.channel !== channel,
    )
    subscriptions.set(person.id, [...others, subscription])
  }

  return {
    bucket,
    /** The release that the web app's host announces instead of its own version. */
    web,
    subscribe,
    routes: defineRoutes({
      'GET /customers/v1/desktop-notifications': ({ person }) => ({
        subscriptions: subscriptions.get(person.id) ?? [],
      }),
      'PUT /customers/v1/desktop-notifications': ({ person, text }) =>
        subscribe(person, { partner_id: text('partnerId'), channel: text('channel'), status: 'confirmed' }),
      'DELETE /customers/v1/desktop-notifications': ({ person, text }) =>
        subscribe(person, {
          partner_id: text('partnerId'),
          channel: text('channel'),
          status: 'unsubscribed',
        }),
    }),
    fields: {
      version: ['1.2.0', '1.3.0', '1.0.9', program.version],
      channel: ['prod', 'beta', 'staging', 'nightly'],
    },
    commands: {
      'Version {version} of the desktop app is released on {channel}': ({ read }) =>
        bucket.release(read('version'), { channel: read('channel') }),
      'Version {version} is released on {channel} with a wrong checksum': ({ read }) =>
        bucket.release(read('version'), { channel: read('channel'), hasWrongChecksum: true }),
      'Version {version} is released on {channel} with an installer that stops halfway': ({ read }) =>
        bucket.release(read('version'), { channel: read('channel'), installerStops: true }),
      'Version {version} is recommended on {channel}': ({ read }) =>
        bucket.setRequirements({ recommendedVersion: read('version') }, read('channel')),
      'Version {version} is required on {channel}': ({ read }) =>
        bucket.setRequirements({ minimumVersion: read('version') }, read('channel')),
      'A download of a release takes {seconds} seconds': ({ seconds }) => {
        bucket.downloadSeconds = seconds
      },
      'The next {times} downloads of releases are interrupted': ({ scope }) =>
        void bucket.simulateFault('break', { file: '.exe', times: scope.times ?? 1 }),
      'The next {times} downloads of releases stall halfway': ({ scope }) =>
        void bucket.simulateFault('standstill', { file: '.exe', times: scope.times ?? 1 }),
      'The bucket of releases does not respond': () => void bucket.simulateFault('silence'),
      'The bucket of releases works again': () => bucket.clearFaults(),
      'Version {version} of the web app is released': ({ read }) => {
        web.version = read('version')
      },
    } satisfies ControlPageCommands,
  }
}
