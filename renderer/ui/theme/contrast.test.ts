// Reads the colors from the style sheets, and measures the contrast between texts and their possible backgrounds.
import { readFileSync } from 'node:fs'
import { resolve } from 'node:path'
import { describe, expect, it } from 'vitest'
import type { PartnerThemeName } from './themes'

const PALETTES = ['brand', 'red', 'green', 'orange', 'cyan', 'info', 'purple', 'gray']
const BACKGROUNDS = ['bg-default', 'bg-panel', 'bg-subtle', 'bg-muted-low', 'bg-muted', 'bg-emphasized']

/** Text colors, and the backgrounds on which components use them. */
const PAIRS: [text: string, fills: string[]][] = [
  ...PALETTES.flatMap((name): [string, string[]][] => [
    [`${name}-contrast`, [`${name}-solid`, `${name}-emphasized`]],
    [`${name}-solid`, ['bg-default', 'bg-panel', 'bg-subtle', `${name}-subtle`]],
    [`${name}-fg`, ['bg-default', 'bg-subtle', 'bg-muted', `${name}-subtle`, `${name}-muted`]],
    [`${name}-emphasized`, ['bg-default', 'bg-subtle', `${name}-subtle`]],
    ['fg-default', [`${name}-subtle`, `${name}-muted`]],
    ['brand-contrast', [`${name}-solid`]],
  ]),
  ['fg-default', [...BACKGROUNDS, 'bg-raised']],
  ['fg-muted', [...BACKGROUNDS, 'hover-subtle', 'hover-muted', 'hover-emphasized', 'brand-subtle']],
  ['red-fg', ['brand-subtle']],
  ['info-fg', ['brand-subtle']],
  ['fg-subtle', BACKGROUNDS.slice(0, 4)],
  ['fg-info', BACKGROUNDS],
  ['fg-inverted', ['bg-inverted']],
  ['fill-contrast', ['red-fill', 'red-fill-hover', 'green-fill', 'green-fill-hover']],
]

const BUTTON_STATES = [
  ['label', 'fill'],
  ['label-active', 'fill-hover'],
  ['label-active', 'fill-pressed'],
  ['label-disabled', 'fill-disabled'],
] as const

const themeSheet = readSheet('variables.css')

describe.each<PartnerThemeName>(['standard', 'halvoro', 'morvane', 'brisala', 'tiblen'])('%s', theme => {
  describe.each(['light', 'dark'] as const)('%s', mode => {
    const page = themeSheet
      .filter(({ selector }) => selector.includes(':root') || selector.includes(`"${theme}"`))
      .flatMap(({ variables }) => variables)

    it('has legible texts', () => {
      const read = readColors(page, mode)
      const ratios = PAIRS.flatMap(([text, fills]) =>
        fills.map(fill => ({ pair: `${text} on ${fill}`, ratio: contrast(read(text), read(fill)) })),
      )
      expect(ratios.filter(({ ratio }) => !(ratio >= 4.5))).toEqual([])
    })

    it.each([
      ['button', 4.5],
      ['icon-button', 3],
    ])('has legible labels in every state of every %s', (name, leastRatio) => {
      const [base, ...variants] = readSheet(`../button/${name}.module.css`).filter(({ variables }) =>
        variables.some(([variable]) => /^(fill|label)/.test(variable)),
      )
      expect(variants.length).toBeGreaterThan(9)
      const ratios = variants
        // This variant has a low contrast on purpose.
        .filter(({ selector }) => selector !== '.Greyed_Out')
        .flatMap(({ selector, variables }) => {
          const read = readColors([...page, ...(base?.variables ?? []), ...variables], mode)
          return BUTTON_STATES.flatMap(([label, fill]) =>
            (read(fill) ? [fill] : ['bg-default', 'bg-subtle']).map(background => ({
              state: `${selector} ${label} on ${background}`,
              ratio: contrast(read(label), read(background)),
            })),
          )
        })
      expect(ratios.filter(({ ratio }) => !(ratio >= leastRatio))).toEqual([])
    })
  })
})

type Variable = [name: string, value: string]

function readSheet(path: string): { selector: string; variables: Variable[] }[] {
  const text = readFileSync(resolve(import.meta.dirname, path), 'utf8').replace(/\/\*.*?\*\//gs, '')
  return [...text.matchAll(/([^{}]+)\{([^{}]*)\}/g)].map(([, selector = '', body = '']) => ({
    selector: selector.trim(),
    variables: [...body.matchAll(/--([\w-]+):([^;]+);/g)].map(([, name = '', value = '']) => [
      name,
      value.trim(),
    ]),
  }))
}

/** A color in linear sRGB, or `undefined` if it is transparent. */
type Color = [red: number, green: number, blue: number] | undefined

function readColors(variables: Variable[], mode: 'light' | 'dark'): (name: string) => Color {
  const values = new Map(variables)
  const substitute = (value: string): string =>
    value.replace(/var\(--([\w-]+)\)/g, (_, name: string) => substitute(values.get(name) ?? `no ${name}`))
  return name => {
    const value = substitute(`var(--${name})`).replace(/calc\(([^()]+)\)/g, (_, product: string) =>
      String(product.split('*').reduce((total, factor) => total * Number(factor), 1)),
    )
    const sides = value.match(/^light-dark\(\s*(#\w+|\w+\([^)]*\)),\s*(#\w+|\w+\([^)]*\)|transparent)\s*\)$/)
    return toLinear((mode === 'light' ? sides?.[1] : sides?.[2]) ?? value)
  }
}

function toLinear(color: string): Color {
  if (color === 'transparent') return undefined
  if (color === '#fff') return [1, 1, 1]
  const [lightness = Number.NaN, chroma = 0, hue = 0] =
    color
      .match(/^oklch\(([\d. ]+)\)$/)?.[1]
      ?.split(' ')
      .map(Number) ?? []
  const a = chroma * Math.cos((hue * Math.PI) / 180)
  const b = chroma * Math.sin((hue * Math.PI) / 180)
  const l = (lightness + 0.3963377774 * a + 0.2158037573 * b) ** 3
  const m = (lightness - 0.1055613458 * a - 0.0638541728 * b) ** 3
  const s = (lightness - 0.0894841775 * a - 1.291485548 * b) ** 3
  const channels = [
    4.0767416621 * l - 3.3077115913 * m + 0.2309699292 * s,
    -1.2684380046 * l + 2.6097574011 * m - 0.3413193965 * s,
    -0.0041960863 * l - 0.7034186147 * m + 1.707614701 * s,
  ] as const
  // Screens can't show colors outside sRGB, so the measured contrast would be wrong.
  if (!channels.every(channel => channel > -0.002 && channel < 1.002)) throw new Error(`cannot show ${color}`)
  return [...channels]
}

function contrast(one: Color, other: Color): number {
  const [dark = 0, light = 0] = [luminance(one), luminance(other)].sort((x, y) => x - y)
  return (light + 0.05) / (dark + 0.05)
}

function luminance(color: Color): number {
  const [red, green, blue] = color ?? [Number.NaN, Number.NaN, Number.NaN]
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
