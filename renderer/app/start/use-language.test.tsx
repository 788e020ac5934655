import { act, renderHook, waitFor } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { changeAppSettings } from '@/core/settings/stored-settings'
import { appI18n } from '@/core/texts/app-i18n'
import { localeLoaders } from '@/core/texts/language-bundles'
import { useApplyLanguage } from './use-language'

const selectLanguage = (preferredLanguage: string | undefined) =>
  act(async () => changeAppSettings('language', { preferredLanguage }))

afterEach(() => selectLanguage(undefined))

it('uses the language of the browser until the user selects another', async () => {
  vi.spyOn(navigator, 'language', 'get').mockReturnValue('te-IN')
  const { result } = renderHook(useApplyLanguage)
  expect(result.current).toBe(false)
  await waitFor(() => expect(result.current).toBe(true))
  expect(appI18n.t('today')).toBe('ఈరోజు')
  // Components that mount after the texts have loaded are in that language at once.
  expect(renderHook(useApplyLanguage).result.current).toBe(true)
  await selectLanguage('es-MX')
  await waitFor(() => expect(appI18n.t('today')).toBe('Hoy'))
})

it('shows English if the texts fail to load', async () => {
  vi.spyOn(localeLoaders, 'ko').mockRejectedValue(new Error('offline'))
  await selectLanguage('ko')
  const { result } = renderHook(useApplyLanguage)
  await waitFor(() => expect(result.current).toBe(true))
  expect(appI18n.t('today')).toBe('Today')
})

it('keeps the latest language if the texts of an earlier one load after it', async () => {
  let finishLoading = (_table: Record<string, unknown>) => {}
  vi.spyOn(localeLoaders, 'ne').mockReturnValue(new Promise(resolve => (finishLoading = resolve)))
  await selectLanguage('ne')
  renderHook(useApplyLanguage)
  await selectLanguage('en')
  await waitFor(() => expect(appI18n.language).toBe('en'))
  await act(async () => finishLoading({ today: 'आज' }))
  expect(appI18n.t('today')).toBe('Today')
})
