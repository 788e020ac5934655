import { render, screen } from '@testing-library/react'
import type { ComponentType } from 'react'
import { expect, it } from 'vitest'
import type { ArtworkProps } from './artwork'
import FlagUk from './flag-uk'
import FlagUs from './flag-us'
import IconIntegrationCurve from './icon-integration-curve'
import IconIntegrationEaglesoft from './icon-integration-eaglesoft'
import IconIntegrationMorvane from './icon-integration-morvane'
import IconIntegrationOpendental from './icon-integration-opendental'
import IconIntegrationTiblen from './icon-integration-tiblen'
import IconIntegrationVantri from './icon-integration-vantri'
import IconPbs10x from './icon-pbs-1.0x'
import IconPbs15x from './icon-pbs-1.5x'
import IconPbs125x from './icon-pbs-1.25x'
import IconPbs175x from './icon-pbs-1.75x'
import IconPbs20x from './icon-pbs-2.0x'
import IconSwagger from './icon-swagger'
import IconVantriLogo from './icon-vantri-logo'

const FIXED: ComponentType<ArtworkProps>[] = [
  FlagUk,
  FlagUs,
  IconIntegrationCurve,
  IconIntegrationEaglesoft,
  IconIntegrationMorvane,
  IconIntegrationOpendental,
  IconIntegrationTiblen,
  IconIntegrationVantri,
]
const FOLLOWING: ComponentType<ArtworkProps>[] = [
  IconPbs10x,
  IconPbs125x,
  IconPbs15x,
  IconPbs175x,
  IconPbs20x,
  IconSwagger,
  IconVantriLogo,
]

it('has the size of its props, and only some icons have the color of the text', () => {
  for (const Icon of [...FIXED, ...FOLLOWING]) {
    const { container, unmount } = render(<Icon width={20} height="1rem" />)
    const drawing = container.querySelector('svg')
    expect([drawing?.getAttribute('width'), drawing?.getAttribute('height')]).toEqual(['20', '1rem'])
    expect(container.innerHTML.includes('currentColor'), Icon.name).toBe(FOLLOWING.includes(Icon))
    unmount()
  }
})

it('is hidden from screen readers unless it has a title', () => {
  const { rerender } = render(<FlagUk />)
  expect(screen.queryByRole('img')).toBeNull()
  rerender(<FlagUk title="United Kingdom" />)
  expect(screen.getByRole('img', { name: 'United Kingdom' })).toBeTruthy()
})

it('has its own gradient ids each time it is rendered', () => {
  const { container } = render([<IconIntegrationVantri key={1} />, <IconIntegrationVantri key={2} />])
  const ids = [...container.querySelectorAll('[id]')].map(element => element.id)
  expect(new Set(ids).size).toBe(4)
  for (const path of container.querySelectorAll('path')) {
    expect(ids).toContain(path.getAttribute('fill')?.slice('url(#'.length, -1))
  }
})
