import { EventEmitter } from 'node:events'
import { expect, it, vi } from 'vitest'
import { requestUpdateCheck } from './update-flow'

const sentMessages = vi.hoisted((): string[] => [])

vi.mock('electron', () => ({ app: { name: 'Vantri Vavov' }, Notification: { isSupported: () => false } }))
vi.mock('../installation', () => ({ version: '1.1.4' }))
vi.mock('../machine', () => ({ machine: { platform: 'darwin' } }))
vi.mock('../crash-reports', () => ({ addBreadcrumb: () => {}, reportException: () => {} }))
vi.mock('../log', () => ({ logToMainPage: () => {} }))
vi.mock('../quit-guard', () => ({}))
vi.mock('../main-window', () => ({
  getMainWindow: () => undefined,
  mainWindowEvents: {},
  sendToMainWindow: (name: string) => sentMessages.push(name),
}))
vi.mock('./install-environment', () => ({ probeInstallEnvironment: () => {} }))
vi.mock('./install-permission', () => ({ isInstallPermissionMissing: () => false }))
vi.mock('./obstacle', () => ({ isUpdaterDevelopmentMode: false, updatesUnavailableReason: undefined }))
vi.mock('./release-channels', () => ({
  getCurrentChannel: () => 'prod',
  getCurrentChannelInstallerUrl: () => null,
}))
vi.mock('./update-requirement', () => ({
  getUpdateRequirement: async () => ({ level: 'none' }),
  refreshUpdateRequirement: async () => ({ level: 'none' }),
}))
vi.mock('./update-attempts', () => ({
  getUpdateRecordStore: () => ({ setPendingUpdate: () => {}, clearPendingUpdate: () => {} }),
}))
vi.mock('./update-library', () => ({ configureFeed: () => {}, createUpdater: () => new Updater() }))

/** Mocks the updater of macOS: the release is already downloaded, and the system fails to unpack it. */
class Updater extends EventEmitter {
  async checkForUpdates() {
    const release = { version: '1.2.0', downloadedFile: '/nowhere/update.zip' }
    this.emit('update-available', release)
    const unpack = async () => {
      this.emit('update-downloaded', release)
      await new Promise(setImmediate)
      this.emit('error', new Error('ditto: /nowhere/vantri.ShipIt/update: No space left on device'))
    }
    return { isUpdateAvailable: true, updateInfo: release, downloadPromise: unpack() }
  }
}

it('retries a release once that macOS cannot unpack, and then offers a manual installation', async () => {
  await requestUpdateCheck()
  await expect.poll(() => sentMessages).toContain('update:blocked')
  await new Promise(done => setTimeout(done, 50))
  const count = (name: string) => sentMessages.filter(message => message === name).length
  expect([count('update:downloaded'), count('update:error'), count('update:blocked')]).toEqual([2, 1, 1])
})
