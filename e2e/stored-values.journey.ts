import { StorageKey } from '@/core/storage/storage-keys'
import { expect, test } from './phone-fixtures'

test.use({ build: 'release' })

/** The session and the selected line, without which the test has no phone. */
const REQUIRED_KEYS: string[] = [StorageKey.AuthData, StorageKey.UserSessionData, StorageKey.AppSettings]

for (const text of ['null', '"{}"', '[null]']) {
  test(`the app opens and places calls although every other stored value is ${text}`, async ({
    openDesk,
    service,
  }) => {
    const customer = service.pbx.getExternalPhone('5550101001')
    const { page } = await openDesk('anna', 500)
    const keys = Object.values(StorageKey).filter(key => !REQUIRED_KEYS.includes(key))
    await page.evaluate(
      ([keys, text]) => {
        for (const key of keys) localStorage.setItem(key, text)
      },
      [keys, text] as const,
    )
    await page.goto('/web-phone')
    const number = page.getByRole('textbox', { name: 'Phone number to call' })
    await number.fill(customer.number)
    await number.press('Enter')
    await expect.poll(() => customer.callerId).not.toBe('')
  })
}
