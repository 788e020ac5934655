// The favorites of the web phone, as its settings store them.
import type { Page } from '@playwright/test'
import { doubleEncodedMapJsonFormat } from '@/core/storage/map-json'
import extensions from '../local-service/records/extensions'
import type { LocalService } from '../local-service/service'

/** Stores a parking lot, Mia's line and a laboratory as Anna's favorites in the local storage, and reloads the page. */
export async function storeExampleFavoritesAndReload(page: Page, service: LocalService): Promise<void> {
  const line = service.get(extensions).collection.all.find(({ number }) => number === '1003')
  const parkingLots = [{ id: 1, label: 'Parking 1', defaultLabel: 'Parking 1', targetNumber: '5901' }]
  const speedDial = { id: 1, label: 'Laboratory', number: '(202) 555-0188' }
  const entries = {
    'pbx-app-settings': new Map([[line?.pbx_id, { parkingLots, extensions: [line] }]]),
    speedDial: { [service.accounts.find('anna').id]: new Map([[1, speedDial]]) },
  }
  for (const [key, value] of Object.entries(entries)) {
    const entry = [key, doubleEncodedMapJsonFormat.stringify(value)] as const
    await page.evaluate(([key, text]) => localStorage.setItem(key, text), entry)
  }
  await page.reload()
}
