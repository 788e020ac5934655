import { afterEach, expect, it, vi } from 'vitest'
import { appI18n } from './app-i18n'
import {
  ensureLocaleBundles,
  getLocaleCandidates,
  localeLoaders,
  registerLocaleBundles,
} from './language-bundles'

afterEach(async () => {
  await appI18n.changeLanguage('en')
})

it.each([
  ['es-MX', ['es-MX', 'es']],
  ['te-IN', ['te']],
  ['fr-FR', []],
  ['en-AU', []],
  ['en', []],
])('%s reads from %j', (tag, codes) => expect(getLocaleCandidates(tag)).toEqual(codes))

it.each([
  ['es-AR', 'es', 'Ayer'],
  ['es-US', 'es-US', 'Ayer'],
  ['te-IN', 'te', 'నిన్న'],
  ['fr-FR', 'en', 'Yesterday'],
  ['en-GB', 'en-GB', 'Yesterday'],
])('shows %s in the words of %s', async (tag, pageLanguage, yesterday) => {
  await ensureLocaleBundles(tag)
  await appI18n.changeLanguage(tag)
  expect([document.documentElement.lang, appI18n.t('yesterday')]).toEqual([pageLanguage, yesterday])
})

it('fetches no table twice', async () => {
  await ensureLocaleBundles('es')
  const load = vi.spyOn(localeLoaders, 'es')
  await ensureLocaleBundles('es-US')
  await registerLocaleBundles()
  expect(load).not.toHaveBeenCalled()
  expect(Object.keys(localeLoaders).filter(code => !appI18n.hasResourceBundle(code, 'translation'))).toEqual(
    [],
  )
})
