/*
 * Checks which tables a language tag needs, that they load on demand, and which texts are then
 * displayed. The tests call `ensureLocaleBundles` before `changeLanguage`, because i18next picks
 * the resolved language, and thus `lang` of the page, from the tables present at the switch.
 * Loaded tables stay in the shared `appI18n`, as the cleanup resets only mocks and the language.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { appI18n } from './app-i18n'
import { ensureLocaleBundles, getBrowserLocale, getLocaleCandidates, localeLoaders } from './language-bundles'

afterEach(async () => {
  vi.restoreAllMocks()
  await appI18n.changeLanguage('en')
})

// `te-IN` has no loader, so only its base `te` remains. `fr-FR` gets nothing, because French has a
// loader only for `fr-CA`.
it.each([
  ['es-MX', ['es-MX', 'es']],
  ['te-IN', ['te']],
  ['fr-FR', []],
  ['en-AU', []],
  ['en', []],
])('%s uses the tables %j', (tag, codes) => expect(getLocaleCandidates(tag)).toEqual(codes))

it.each([
  ['es-AR', 'es', 'Ayer'],
  ['es-US', 'es-US', 'Ayer'],
  ['te-IN', 'te', 'నిన్న'],
  ['fr-FR', 'en', 'Yesterday'],
  ['en-GB', 'en-GB', 'Yesterday'],
])('displays %s with the texts of %s', async (tag, pageLanguage, yesterday) => {
  await ensureLocaleBundles(tag)
  await appI18n.changeLanguage(tag)
  expect([document.documentElement.lang, appI18n.t('yesterday')]).toEqual([pageLanguage, yesterday])
})

// `es-MX` overrides the text of `es`, while `es-US` displays the same one. French uses the
// singular for 0, unlike English.
it.each([
  ['es', 'callControlButton.hold', {}, 'Poner en Espera'],
  ['es-US', 'callControlButton.hold', {}, 'Poner en Espera'],
  ['es-MX', 'callControlButton.hold', {}, 'Retener'],
  ['en-GB', 'quickDialView.tab.favorites', {}, 'Favourites'],
  ['en-US', 'quickDialView.tab.favorites', {}, 'Favorites'],
  ['fr-CA', 'hotels.dashboard.voicemailPopover.clearAllSuccess', { count: 0 }, '0 message vocal supprimé'],
  ['fr-CA', 'hotels.dashboard.voicemailPopover.clearAllSuccess', { count: 1 }, '1 message vocal supprimé'],
  ['fr-CA', 'hotels.dashboard.voicemailPopover.clearAllSuccess', { count: 4 }, '4 messages vocaux supprimés'],
] as const)('translates to %s: %s %j', async (tag, key, values, text) => {
  await ensureLocaleBundles(tag)
  await appI18n.changeLanguage(tag)
  expect(appI18n.t(key, values)).toBe(text)
})

// "C" is no valid tag, so `Intl.getCanonicalLocales` throws and the fallback applies.
it.each([
  ['fr-ca', 'fr-CA'],
  ['C', 'en'],
])('reads the language %s of the browser as %s', (tag, language) => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue(tag)
  expect(getBrowserLocale()).toBe(language)
})

it('fetches each table only once', async () => {
  await ensureLocaleBundles('es')
  // The spy starts after `es` has loaded, so it sees only calls made for `es-US`, which needs `es`
  // as its base.
  const load = vi.spyOn(localeLoaders, 'es')
  await ensureLocaleBundles('es-US')
  expect(load).not.toHaveBeenCalled()
})
