/*
 * Checks that `useSharedUiI18n` returns what the provider was given, and English defaults without
 * a provider.
 */
import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { SharedUiI18nProvider, useSharedUiI18n } from './shared-ui-i18n'

function Probe() {
  const { locale, text } = useSharedUiI18n()
  return <p>{`${locale}: ${text('pagination.next', 'Next page')}`}</p>
}

it('provides the locale as a language tag, and the texts of the page', () => {
  render(
    <SharedUiI18nProvider locale="fr_CA" t={() => 'Page suivante'}>
      <Probe />
    </SharedUiI18nProvider>,
  )
  // `getByText` throws if nothing matches, so this call is the assertion.
  screen.getByText('fr-CA: Page suivante')
})

it('defaults to English without a provider', () => {
  render(<Probe />)
  expect(screen.getByText('en-US: Next page')).toBeDefined()
})
