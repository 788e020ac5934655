// Installs the desktop app as its installer does, for tests and benchmarks.
import { chmod, cp, mkdir, mkdtemp, writeFile } from 'node:fs/promises'
import { join } from 'node:path'
import { PUBLISHER } from '../local-service/releases/installer'
import { BUCKET_NAME, BUCKET_PATH } from '../local-service/releases/release-bucket'
import type { LocalService } from '../local-service/service'
import { getBuildFolder } from './builds'

/** Simulated computers on which the app can be started. */
export const WINDOWS_MACHINE = { platform: 'win32', arch: 'x64', version: '10.0.22631' } as const
export const MAC_MACHINE = { platform: 'darwin', arch: 'arm64', version: '15.5' } as const
export const LINUX_MACHINE = { platform: 'linux', arch: 'x64', version: '6.1.0' } as const

export interface InstallOptions {
  /** `built` for the built pages, or the HTML of one page that replaces them. */
  page: 'built' | string
  service: LocalService
  /** Fields to add to the package manifest of the app. */
  manifest?: Record<string, unknown>
  /**
   * The folder in which a simulated headset logs the commands that it receives, and reads the buttons that are pressed.
   */
  headset?: string
}

/** Installs the app. Returns the folder of its resources, and the script to start. */
export async function installApp(home: string, { page, service, manifest, headset }: InstallOptions) {
  const resources = await mkdtemp(join(home, 'resources-'))
  const root = join(resources, 'app')
  await cp(getBuildFolder('shell'), join(root, 'shell'), { recursive: true })
  await mkdir(join(root, 'renderer'))
  if (page === 'built') await cp(getBuildFolder('release'), join(root, 'renderer'), { recursive: true })
  // The local service inserts the addresses of this run into the pages and their content security policy.
  const read = async (name: string) => (await fetch(`${service.webUrl}/${name}`)).text()
  const write = (name: string, text: string) => writeFile(join(root, 'renderer', name), text)
  for (const name of ['index.html', 'popup.html'])
    await write(name, page === 'built' ? await read(name) : page)
  // A page written for a test has inline scripts.
  const policy = page === 'built' ? await read('page-policy.txt') : "script-src 'self' 'unsafe-inline'"
  await write('page-policy.txt', policy)
  const deskPhones = headset && {
    deskPhones: { module: join(import.meta.dirname, 'desk-phone.cjs'), applicationKey: headset },
  }
  const deployment = {
    startupMessages: `${service.webUrl}/startup-messages.json`,
    serverTime: service.webUrl,
    updates: {
      bucket: BUCKET_NAME,
      region: 'us-west-2',
      endpoint: service.apiUrl + BUCKET_PATH,
      signatureCheck: join(import.meta.dirname, 'signature-check.cjs'),
    },
    ...deskPhones,
  }
  const fields = {
    version: '1.1.4',
    productName: 'Vantri Vavov',
    ...manifest,
    deployment: { ...deployment, ...Object(manifest?.deployment) },
  }
  await writeFile(join(root, 'package.json'), JSON.stringify(fields))
  await addUpdater(resources)
  // This installation has no files outside the archive of the app.
  await writeFile(join(resources, 'unpacked-manifest.json'), '{"files":{}}')
  return { resources, entry: join(root, 'shell/main.mjs') }
}

/**
 * The name of a file in the resources folder. While it exists, the user refuses the permission for installers. Each
 * refusal adds a line to it.
 */
export const REFUSED_PERMISSION_FILE = 'permission-refused'

/**
 * Writes the settings of the update library, and the helper that starts installers with an administrator's permission.
 * It ends as soon as the installer has started, or with code 1 without the permission.
 */
async function addUpdater(resources: string): Promise<void> {
  const fields = { provider: 'generic', url: 'http://127.0.0.1:9', publisherName: [PUBLISHER] }
  // JSON is valid YAML.
  const settings = JSON.stringify({ ...fields, updaterCacheDirName: 'vantri-updater' })
  await writeFile(join(resources, 'app-update.yml'), settings)
  const installer = join(import.meta.dirname, '../desktop-stand-in/installer.cjs')
  const starter = join(resources, 'elevate.exe')
  const script = `#!/bin/sh
cd '${resources}'
[ -e ${REFUSED_PERMISSION_FILE} ] && echo refused >> ${REFUSED_PERMISSION_FILE} && exit 1
echo running > installer-state
'${process.execPath}' '${installer}' '${resources}' "$@" &
`
  await writeFile(starter, script)
  await chmod(starter, 0o755)
}
