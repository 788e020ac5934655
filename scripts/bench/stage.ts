// The environment of a measurement: the production build with the local service, a browser, and an empty React page to
// compare with, because the speed of machines differs and varies.
import { rmSync } from 'node:fs'
import { mkdir, writeFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import { type Browser, chromium } from '@playwright/test'
import { build } from 'vite'
import { type LocalService, startLocalService } from '../../local-service/service'
import { getChromiumLaunchOptions } from '../../stage/chromium'

export interface Measurement {
  label: string
  value: string
  limit: string
  isWithin: boolean
}

export interface BenchContext {
  browser: Browser
  service: LocalService
  /** The address of a page with one heading and nothing else. */
  emptyPage: string
  /** The folder of the production build. */
  bundle: string
}

const home = resolve(import.meta.dirname, '../..')

export async function runInBenchContext<Result>(
  measure: (bench: BenchContext) => Promise<Result>,
): Promise<Result> {
  const bundle = resolve(home, 'dist/renderer')
  const empty = resolve(home, '.cache/empty-page')
  await build({ configFile: resolve(home, 'vite.config.ts'), logLevel: 'warn' })
  await buildEmptyPage(empty)
  const service = await startLocalService({ pages: bundle })
  const emptyHost = await startLocalService({ pages: resolve(empty, 'dist') })
  const browser = await chromium.launch(getChromiumLaunchOptions())
  try {
    return await measure({ browser, service, emptyPage: `${emptyHost.webUrl}/`, bundle })
  } finally {
    await browser.close()
    await service.stop()
    await emptyHost.stop()
    rmSync(empty, { recursive: true, force: true })
  }
}

async function buildEmptyPage(folder: string): Promise<void> {
  await mkdir(folder, { recursive: true })
  await writeFile(
    resolve(folder, 'index.html'),
    '<!doctype html><div id="root"></div><script type="module" src="./main.js"></script>',
  )
  await writeFile(
    resolve(folder, 'main.js'),
    `import { createElement } from 'react'
import { createRoot } from 'react-dom/client'
createRoot(document.getElementById('root')).render(createElement('h1', null, 'Empty'))`,
  )
  await build({
    configFile: false,
    root: folder,
    logLevel: 'error',
    build: { outDir: 'dist', emptyOutDir: true },
  })
}

export function median(values: number[]): number {
  const sorted = [...values].sort((a, b) => a - b)
  return sorted[Math.floor(sorted.length / 2)] ?? Number.NaN
}
