// Lays the desktop app out as an installer does, for tests and measurements.
import { cp, mkdir, mkdtemp, writeFile } from 'node:fs/promises'
import { join, resolve } from 'node:path'
import type { LocalService } from '../local-service/service'

export interface Installation {
  /** The built pages, or the text of one that stands for them all. */
  page: 'built' | string
  service: LocalService
  /** Facts of the package beside the usual ones. */
  manifest?: Record<string, unknown>
}

/** Gives the folder of the program's resources, and the script to start. */
export async function installApp(home: string, { page, service, manifest }: Installation) {
  const dist = resolve(import.meta.dirname, '../dist')
  const resources = await mkdtemp(join(home, 'resources-'))
  const root = join(resources, 'app')
  await cp(join(dist, 'shell'), join(root, 'shell'), { recursive: true })
  await mkdir(join(root, 'renderer'))
  if (page === 'built') await cp(join(dist, 'renderer'), join(root, 'renderer'), { recursive: true })
  for (const name of ['index.html', 'popup.html']) {
    // The local service's own host puts the addresses of this run into the page.
    const html = page === 'built' ? await (await fetch(`${service.webUrl}/${name}`)).text() : page
    await writeFile(join(root, 'renderer', name), html)
  }
  const deployment = {
    startupMessages: `${service.webUrl}/startup-messages.json`,
    serverTime: service.webUrl,
  }
  const facts = { version: '1.1.4', productName: 'Vantri Vavov', deployment, ...manifest }
  await writeFile(join(root, 'package.json'), JSON.stringify(facts))
  return { resources, entry: join(root, 'shell/main.mjs') }
}
