import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { handleBundleRequest } from './bundle'

const home = mkdtempSync(join(tmpdir(), 'bundle-'))
const root = join(home, 'renderer')

beforeAll(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  mkdirSync(join(root, 'assets'), { recursive: true })
  writeFileSync(join(root, 'index.html'), 'the page')
  writeFileSync(join(root, 'page-policy.txt'), "default-src 'self'")
  writeFileSync(join(root, 'assets/app.js'), '0123456789')
  writeFileSync(join(home, 'secret.js'), 'secret')
})
afterAll(() => rmSync(home, { recursive: true }))

const request = async (address: string) => {
  const response = await handleBundleRequest(address, { root, isVerbose: false })
  return [response.status, response.headers.get('content-type'), await response.text()]
}
const PAGE = [200, 'text/html', 'the page']
const MISSING = [404, 'text/html', 'File not found']

it.each([
  ['vururarevod://bundle', PAGE],
  ['vururarevod://bundle/settings/profile?a=b.c', PAGE],
  ['vururarevod://bundle/../x', PAGE],
  ['vururarevod://bundle/assets/app.js', [200, 'text/javascript', '0123456789']],
  ['vururarevod://bundle/calls/+1.555', MISSING],
  ['vururarevod://bundle/../secret.js', MISSING],
  ['vururarevod://bundle/..%2fsecret.js', MISSING],
  ['vururarevod://other/index.html', [400, 'text/html', 'Bad Request']],
])('responds to %s', async (address, answer) => {
  expect(await request(address)).toEqual(answer)
})

it('sends the size of a file and the security policy', async () => {
  const { headers } = await handleBundleRequest('vururarevod://bundle/assets/app.js', {
    root,
    isVerbose: false,
  })
  const names = ['content-length', 'content-range', 'content-security-policy']
  expect(names.map(name => headers.get(name))).toEqual(['10', 'bytes 0-9/10', "default-src 'self'"])
})
