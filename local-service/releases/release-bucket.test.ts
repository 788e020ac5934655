import { createHash } from 'node:crypto'
import { afterEach, beforeEach, expect, it } from 'vitest'
import releases from '../records/releases'
import { type LocalService, startLocalService } from '../service'
import { BUCKET_NAME, BUCKET_PATH, type ReleaseBucket } from './release-bucket'

let service: LocalService
let bucket: ReleaseBucket

beforeEach(async () => {
  service = await startLocalService()
  bucket = service.get(releases).bucket
})
afterEach(() => service.stop())

const ask = (name: string) => fetch(`${service.apiUrl}${BUCKET_PATH}/${BUCKET_NAME}/${name}`)
const read = async (name: string) => (await ask(name)).json()

it('serves the newest installer of a channel with the right checksum', async () => {
  bucket.release('1.2.0', { notes: '# Faster' })
  bucket.release('1.0.9', { channel: 'beta' })
  expect([await read('version/prod.json'), await read('version/beta.json')]).toEqual([
    { version: '1.2.0' },
    { version: '1.0.9' },
  ])
  const { files } = await read('prod/latest.yml')
  const installer = Buffer.from(await (await ask(`prod/${files[0].url}`)).arrayBuffer())
  expect(createHash('sha512').update(installer).digest('base64')).toBe(files[0].sha512)
  expect((await read('prod/changelog/history.json')).releases).toMatchObject([
    { version: '1.2.0', body: '# Faster' },
    { version: '1.1.4' },
  ])
  expect(await read('prod/changelog/v1.2.0.json')).toMatchObject({ body: '# Faster' })
  expect((await ask('Vantri%20Vavov%20Setup-beta.exe')).status).toBe(200)
  const missing = ['version/staging.json', 'staging/latest.yml', 'prod/changelog/v9.9.9.json']
  for (const name of missing) expect((await ask(name)).status, name).toBe(404)
})

it('simulates faults, and sets required versions', async () => {
  bucket.release('1.2.0', { hasWrongChecksum: true })
  bucket.setRequirements({ minimumVersion: '1.2.0' })
  expect(await read('channels.json')).toMatchObject({ prod: { s3Path: 'prod', minimumVersion: '1.2.0' } })
  bucket.simulateFault(500, { file: 'latest', times: 1 })
  expect([(await ask('prod/latest.yml')).status, (await ask('prod/latest.yml')).status]).toEqual([500, 200])
  bucket.simulateFault('break')
  await expect(read('prod/latest.yml')).rejects.toThrow()
  bucket.clearFaults()
  expect((await ask('channels.json')).status).toBe(200)
})
