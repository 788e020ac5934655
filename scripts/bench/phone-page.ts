// The cost of watching the presence of a colleague on the page of the web phone.
import { chromium } from '@playwright/test'
import { getRandomLoopbackAddress } from '../../local-service/pbx/loopback'
import { startLocalService } from '../../local-service/service'
import { getChromiumLaunchOptions } from '../../stage/chromium'
import { storeExampleFavoritesAndReload } from '../../stage/favorites'
import { openSignedInWithWebPhone } from '../../stage/signed-in-page'
import { countRenderedComponents, installRenderCounter } from './render-counter'
import type { BenchContext, Measurement } from './stage'

/** The components of a colleague's row: its icon, texts and buttons. */
const COMPONENTS_OF_ROW = 15
const SETTLING_MS = 3_000

export async function measurePhonePage({ bundle }: BenchContext): Promise<Measurement[]> {
  const service = await startLocalService({ pages: bundle, pbxHost: getRandomLoopbackAddress() })
  const browser = await chromium.launch(getChromiumLaunchOptions(['--ignore-certificate-errors']))
  try {
    await openSignedInWithWebPhone(await browser.newContext(), service, 'mia')
    const context = await browser.newContext()
    await context.addInitScript(installRenderCounter)
    const page = await openSignedInWithWebPhone(context, service, 'anna')
    await storeExampleFavoritesAndReload(page, service)
    await page.getByRole('button', { name: 'Web Phone', exact: true }).click()
    const row = page.getByRole('main').getByRole('listitem').filter({ hasText: 'Mia' })
    await row.filter({ hasText: 'Available' }).waitFor()
    await page.waitForTimeout(SETTLING_MS)
    const { rendered, mounted } = await countRenderedComponents(page, async () => {
      void service.pbx.getExternalPhone('+12025550101').call('mia')
      await row.filter({ hasText: 'Ringing' }).waitFor()
    })
    return [
      {
        label: 'a colleague’s presence changes',
        value: `renders ${rendered} of ${mounted} components`,
        limit: 'the colleague’s row',
        isWithin: rendered > 0 && rendered <= COMPONENTS_OF_ROW,
      },
    ]
  } finally {
    await browser.close()
    await service.stop()
  }
}
