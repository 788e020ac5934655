// The cost of selecting a large PBX: how much of it the page stores, and how often it writes that.
import { createSeed, type Seed } from '../../local-service/seed'
import { startLocalService } from '../../local-service/service'
import type { BenchContext, Measurement } from './stage'

const ENTRIES = 999
const MAX_BYTES = 2_000_000
const RECORD = 'user-session-data'

export async function measureStoredSessionSize({ browser, bundle }: BenchContext): Promise<Measurement[]> {
  const service = await startLocalService({ pages: bundle, seed: createLargePbx() })
  const context = await browser.newContext()
  try {
    const page = await context.newPage()
    await page.addInitScript(record => {
      const { setItem } = Storage.prototype
      window.name = '0'
      Storage.prototype.setItem = function (key, value) {
        if (key === record) window.name = String(Number(window.name) + 1)
        setItem.call(this, key, value)
      }
    }, RECORD)
    await page.goto(`${service.webUrl}/login`)
    await page.locator('#username-input').fill('anna')
    await page.locator('#password-input').fill(service.accounts.find('anna').password)
    await page.keyboard.press('Enter')
    await page.waitForURL(/\/calls$/)
    await page.getByRole('banner').waitFor()
    const { writes, bytes, users, lines } = await page.evaluate(record => {
      const text = localStorage.getItem(record) ?? '{}'
      const { pbxUsers, pbxExtensions } = JSON.parse(text)
      return {
        writes: Number(window.name),
        bytes: new Blob([text]).size,
        users: pbxUsers.length,
        lines: pbxExtensions.length,
      }
    }, RECORD)
    return [
      {
        label: `session of ${users} users and ${lines} lines`,
        value: `${(bytes / 1000).toFixed(0)} kB in ${writes} ${writes === 1 ? 'write' : 'writes'}`,
        limit: '2000 kB, 1 write',
        isWithin: bytes <= MAX_BYTES && writes === 1 && users === ENTRIES && lines === ENTRIES,
      },
    ]
  } finally {
    await context.close()
    await service.stop()
  }
}

/** Creates a PBX with as many colleagues and lines of Anna as the page requests. */
function createLargePbx(): Seed {
  const seed = createSeed()
  const anna = seed.users.find(person => person.username === 'anna')
  const line = seed.extensions.find(extension => extension.user_id === anna?.id)
  if (!anna || !line) throw new Error('Anna has no line.')
  const ids = Array.from({ length: ENTRIES }, (_, index) => 10_000 + index)
  return {
    ...seed,
    users: [...seed.users, ...ids.map(id => ({ ...anna, id, username: `colleague-${id}` }))],
    extensions: ids.map(id => ({ ...line, id, number: String(id), name: `Anna Peeters ${id}` })),
  }
}
