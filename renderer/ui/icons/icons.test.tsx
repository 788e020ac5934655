/*
 * Renders the icons and flags to check what callers rely on: their size can be set, they are
 * hidden from screen readers until they have a name, and their ids do not clash. The two lists
 * sort them by whether they follow the text color, and the first test holds every entry to its
 * list.
 */
import { render, screen } from '@testing-library/react'
import type { ComponentType } from 'react'
import { expect, it } from 'vitest'
import FlagUk from './flag-uk'
import FlagUs from './flag-us'
import IconIntegrationCurve from './icon-integration-curve'
import IconIntegrationEaglesoft from './icon-integration-eaglesoft'
import IconIntegrationMorvane from './icon-integration-morvane'
import IconIntegrationOpendental from './icon-integration-opendental'
import IconIntegrationTiblen from './icon-integration-tiblen'
import IconIntegrationVantri from './icon-integration-vantri'
import IconPlaybackSpeed100 from './icon-pbs-1.0x'
import IconPlaybackSpeed150 from './icon-pbs-1.5x'
import IconPlaybackSpeed125 from './icon-pbs-1.25x'
import IconPlaybackSpeed175 from './icon-pbs-1.75x'
import IconPlaybackSpeed200 from './icon-pbs-2.0x'
import IconSwagger from './icon-swagger'
import IconVantriLogo from './icon-vantri-logo'
import type { SvgImageProps } from './svg-image'

/**
 * These must not contain `currentColor` anywhere in their markup.
 */
const FIXED_COLOR_ICONS: ComponentType<SvgImageProps>[] = [
  FlagUk,
  FlagUs,
  IconIntegrationCurve,
  IconIntegrationEaglesoft,
  IconIntegrationMorvane,
  IconIntegrationOpendental,
  IconIntegrationTiblen,
  IconIntegrationVantri,
]
/**
 * These must contain `currentColor` at least once; a new icon belongs in one of the two lists.
 */
const TEXT_COLOR_ICONS: ComponentType<SvgImageProps>[] = [
  IconPlaybackSpeed100,
  IconPlaybackSpeed125,
  IconPlaybackSpeed150,
  IconPlaybackSpeed175,
  IconPlaybackSpeed200,
  IconSwagger,
  IconVantriLogo,
]

it('has the size of its props, and only some icons have the color of the text', () => {
  for (const Icon of [...FIXED_COLOR_ICONS, ...TEXT_COLOR_ICONS]) {
    const { container, unmount } = render(<Icon width={20} height="1rem" />)
    const svg = container.querySelector('svg')
    expect([svg?.getAttribute('width'), svg?.getAttribute('height')]).toEqual(['20', '1rem'])
    // The icon's name is the message of a failure, as the loop would otherwise not tell which one
    // it was.
    expect(container.innerHTML.includes('currentColor'), Icon.name).toBe(TEXT_COLOR_ICONS.includes(Icon))
    unmount()
  }
})

it('is hidden from screen readers unless it has a title', () => {
  const { rerender } = render(<FlagUk />)
  // A query by role skips elements that are hidden from screen readers.
  expect(screen.queryByRole('img')).toBeNull()
  rerender(<FlagUk title="United Kingdom" />)
  expect(screen.getByRole('img', { name: 'United Kingdom' })).toBeTruthy()
})

it('has its own gradient ids each time it is rendered', () => {
  const { container } = render([<IconIntegrationVantri key={1} />, <IconIntegrationVantri key={2} />])
  const ids = [...container.querySelectorAll('[id]')].map(element => element.id)
  // Two icons with two gradients each make four different ids.
  expect(new Set(ids).size).toBe(4)
  for (const path of container.querySelectorAll('path')) {
    // Cuts the id out of the fill, so `url(#abc)` gives `abc`; each path must point to a gradient
    // that exists.
    expect(ids).toContain(path.getAttribute('fill')?.slice('url(#'.length, -1))
  }
})
