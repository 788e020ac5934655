// Puts the bare phone into a page of a real browser.
import { resolve } from 'node:path'
import type { Browser, Page } from '@playwright/test'
import { build } from 'vite'
import type { LocalService } from '../../local-service/service'

/** The browser trusts the PBX's certificate, and a tone may sound without a click. */
export const PHONE_ARGUMENTS = ['--ignore-certificate-errors', '--autoplay-policy=no-user-gesture-required']

let script: Promise<string> | undefined

/** Registers on the person's line; the microphone is a tone of so many hertz. */
export async function openBarePhone(
  browser: Browser,
  service: LocalService,
  username: string,
  hertz: number,
): Promise<Page> {
  const headers = { Authorization: `Bearer ${service.people.signIn(username).access}` }
  const ask = async (path: string) => (await fetch(service.apiUrl + path, { headers })).json()
  const { results } = await ask('/extensions/')
  const info = await ask(`/extensions/${results[0].id}/sip-connection-info/`)
  const page = await browser.newPage()
  // Any page of the service will do that allows scripts.
  await page.goto(`${service.webUrl}/version_info.json`)
  script ??= buildScript()
  await page.evaluate(await script)
  await page.evaluate(([info, hertz]) => window.barePhone.register(info, hertz), [info, hertz] as const)
  return page
}

async function buildScript(): Promise<string> {
  const entry = resolve(import.meta.dirname, 'page.ts')
  const built = await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry, formats: ['iife'], name: 'page' } },
  })
  const [bundle] = [built].flat()
  if (!bundle || !('output' in bundle)) throw new Error('Nothing was built.')
  return bundle.output[0].code
}
