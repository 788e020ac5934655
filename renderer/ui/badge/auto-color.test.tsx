/*
 * Pins the hash and the colors derived from it to fixed values, checks the contrast of white text
 * by calculation, and checks through rendered badges which text the color comes from.
 */
import { render, screen } from '@testing-library/react'
import { expect, it } from 'vitest'
import { getAutoColorBadgeColors, hashString } from './auto-color'
import { AutoColorBadge } from './auto-color-badge'

it('always returns the same colors for a text', () => {
  expect([hashString('abc'), hashString(42)]).toEqual([193409669, hashString('42')])
  // The hash 193409669 leaves 5 when divided by 21, so the saturation is 55 + 5 = 60. The hue 205
  // lies above the darker range, which ends at 195, so the lightness is 35.
  expect(getAutoColorBadgeColors('abc', 'light')).toEqual({
    background: 'hsl(205, 60%, 35%)',
    text: '#ffffff',
  })
  expect(getAutoColorBadgeColors('abc', 'dark')).toEqual({
    background: 'hsl(205, 60%, 80%)',
    text: '#1a1a1a',
  })
  expect(() => getAutoColorBadgeColors(' ', 'light')).toThrow('getAutoColorBadgeColors: text cannot be empty')
})

it('has enough contrast for white text in every color', () => {
  const texts = Array.from({ length: 20_000 }, (_, index) => `channel ${index}`)
  const lowContrastTexts = texts.filter(text => {
    const [hue = 0, saturation = 0, lightness = 0] =
      getAutoColorBadgeColors(text, 'light').background.match(/\d+/g)?.map(Number) ?? []
    // White has a luminance of 1, so the ratio is 1.05 / (L + 0.05), which reaches 4.5 up to an L
    // of about 0.183.
    return 1.05 / (luminance(hue, saturation / 100, lightness / 100) + 0.05) < 4.5
  })
  expect(lowContrastTexts).toEqual([])
})

/**
 * Expects the hue in degrees and the other two from 0 to 1. Converts HSL to sRGB, then makes each
 * channel linear before weighting it.
 */
function luminance(hue: number, saturation: number, lightness: number): number {
  const strength = saturation * Math.min(lightness, 1 - lightness)
  const [red = 0, green = 0, blue = 0] = [0, 8, 4].map(offset => {
    const sector = (offset + hue / 30) % 12
    const channel = lightness - strength * Math.max(-1, Math.min(sector - 3, 9 - sector, 1))
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}

it('derives the color of a badge from its key, and sets none on a badge without text', () => {
  render(
    <>
      <AutoColorBadge label="Beta" colorKey="beta" />
      <AutoColorBadge label="Bêta" colorKey="beta" />
      <AutoColorBadge label=" " data-testid="empty" />
    </>,
  )
  const [english, french, empty] = [
    screen.getByText('Beta'),
    screen.getByText('Bêta'),
    screen.getByTestId('empty'),
  ].map(badge => badge.style.getPropertyValue('--light-fill'))
  expect([english, empty]).toEqual([french, ''])
  expect(english).toBe(getAutoColorBadgeColors('beta', 'light').background)
})
