// The bucket with the releases of the desktop app: the list of channels, and for each channel the newest version, the
// update feed, the installer and the changelog.
import { createHash } from 'node:crypto'
import type { ServerResponse } from 'node:http'
import { setTimeout as wait } from 'node:timers/promises'
import { FaultQueue } from '../fault-queue'
import { createInstaller, type InstallerInfo, PUBLISHER } from './installer'

export const BUCKET_PATH = '/releases'
export const BUCKET_NAME = 'desktop-app'

interface ReleaseOptions {
  channel?: string
  /** Markdown. */
  notes?: string
  publisher?: string
  hasWrongChecksum?: boolean
  installerStops?: boolean
}

interface Release {
  info: InstallerInfo
  notes: string
  publishedAt: string
  hasWrongChecksum: boolean
}

/** The version requirements of a channel. */
interface VersionRequirements {
  minimumVersion?: string
  recommendedVersion?: string
  requiredBy?: string
}

/** An error status, no response, or one that is interrupted or stalls. */
type Fault = number | 'silence' | 'break' | 'standstill'

const CHANNELS = {
  prod: { displayName: 'Production', internalOnly: false, risk: 'low' },
  beta: { displayName: 'Beta', internalOnly: false, risk: 'medium' },
  staging: { displayName: 'Staging', internalOnly: true, risk: 'medium' },
  dev: { displayName: 'Development', internalOnly: true, risk: 'high' },
  nightly: { displayName: 'Nightly', internalOnly: false, risk: 'high' },
}

const STEPS = 20

export class ReleaseBucket {
  /** All requested files, the oldest first. */
  readonly requests: string[] = []
  /** The duration of each download of an installer. */
  downloadSeconds = 0

  private readonly releases = new Map<string, Release[]>()
  private readonly requirements = new Map<string, VersionRequirements>()
  private readonly faults = new FaultQueue<string, Fault>()

  constructor(private readonly now: () => number) {}

  /** Publishes a release. It becomes the newest of its channel, whatever its version. */
  release(version: string, options: ReleaseOptions = {}): void {
    const { channel = 'prod', notes = `Version ${version}`, publisher = PUBLISHER } = options
    const release = {
      info: { version, channel, publisher, stops: options.installerStops ?? false },
      notes,
      publishedAt: new Date(this.now()).toISOString(),
      hasWrongChecksum: options.hasWrongChecksum ?? false,
    }
    this.releases.set(channel, [release, ...(this.releases.get(channel) ?? [])])
  }

  /** Replaces the version requirements of a channel. */
  setRequirements(requirements: VersionRequirements, channel = 'prod'): void {
    this.requirements.set(channel, requirements)
  }

  /**
   * Simulates a fault for files whose name contains `file`, until the returned function is called or as often as
   * `times` says.
   */
  simulateFault(fault: Fault, { file = '', times = Number.POSITIVE_INFINITY } = {}): () => void {
    return this.faults.add(fault, name => name.includes(file), times)
  }

  clearFaults(): void {
    this.faults.clear()
    this.downloadSeconds = 0
  }

  readonly handleRequest = async (response: ServerResponse, path: string): Promise<void> => {
    const name = decodeURIComponent(path.slice(BUCKET_PATH.length + BUCKET_NAME.length + 2))
    this.requests.push(name)
    const fault = this.faults.consume(name)
    if (fault === 'silence') return
    response.setHeader('Date', new Date(this.now()).toUTCString())
    const content = path.startsWith(`${BUCKET_PATH}/${BUCKET_NAME}/`) ? this.find(name) : undefined
    if (typeof fault === 'number' || content === undefined) {
      response.writeHead(typeof fault === 'number' ? fault : 404).end()
      return
    }
    const body = Buffer.from(content)
    response.writeHead(200, { 'Content-Length': body.length })
    const half = body.subarray(0, body.length / 2)
    if (fault === 'break') response.write(half, () => response.destroy())
    else if (fault === 'standstill') response.write(half)
    else if (name.endsWith('.exe')) await this.sendSlowly(response, body)
    else response.end(body)
  }

  private find(name: string): Buffer | string | undefined {
    if (name === 'channels.json') return JSON.stringify(this.createChannelList())
    const [, channel = '', file = ''] = /^(?:version\/)?(\w+)(?:\.json|\/(.+))$/.exec(name) ?? []
    const releases = this.releases.get(channel) ?? []
    const [newest] = releases
    if (!newest) return this.findFullInstaller(name)
    if (name.startsWith('version/')) return JSON.stringify({ version: newest.info.version })
    if (/^latest(-mac|-linux(-\w+)?)?\.yml$/.test(file)) return createFeed(newest)
    if (file === 'changelog/history.json') return JSON.stringify({ releases: releases.map(toChangelogEntry) })
    for (const release of releases) {
      if (file === getInstallerName(release)) return createInstaller(release.info)
      if (file === `changelog/v${release.info.version}.json`) return JSON.stringify(toChangelogEntry(release))
    }
    return undefined
  }

  /** Returns the complete installer for a manual installation. */
  private findFullInstaller(name: string): Buffer | undefined {
    const [, channel = 'prod'] = /^Vantri Vavov Setup(?:-(\w+))?\.exe$/.exec(name) ?? []
    const newest = name.endsWith('.exe') ? this.releases.get(channel)?.[0] : undefined
    return newest && createInstaller(newest.info)
  }

  private createChannelList() {
    const toEntry = ([name, info]: [string, object]) => [
      name,
      { name, ...info, s3Path: name, description: '', ...this.requirements.get(name) },
    ]
    return Object.fromEntries(Object.entries(CHANNELS).map(toEntry))
  }

  private async sendSlowly(response: ServerResponse, body: Buffer): Promise<void> {
    const length = Math.ceil(body.length / STEPS)
    for (let sent = 0; sent < body.length && !response.destroyed; sent += length) {
      response.write(body.subarray(sent, sent + length))
      if (this.downloadSeconds > 0)
        await wait((this.downloadSeconds * 1000) / STEPS, undefined, { ref: false })
    }
    response.end()
  }
}

const getInstallerName = ({ info }: Release) => `Vantri-Vavov-Setup-${info.version}.exe`

function createFeed(release: Release): string {
  const { info, publishedAt, hasWrongChecksum } = release
  const installer = createInstaller(info)
  const sha512 = createHash('sha512')
    .update(hasWrongChecksum ? 'another file' : installer)
    .digest('base64')
  const file = { url: getInstallerName(release), sha512, size: installer.length }
  // With this field, the library starts the installer with `elevate.exe` of the installed app.
  const files = [{ ...file, isAdminRightsRequired: true }]
  // JSON is valid YAML.
  return JSON.stringify({ version: info.version, files, path: file.url, sha512, releaseDate: publishedAt })
}

function toChangelogEntry({ info, notes, publishedAt }: Release) {
  return { version: info.version, published_at: publishedAt, body: notes }
}
