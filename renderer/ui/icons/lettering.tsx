// Letters as SVG strokes, so that logos and badges look the same with every font.

/** The paths of the supported characters, 10 units high. `width` excludes the space between letters. */
const GLYPHS: Record<string, { width: number; path: string }> = {
  A: { width: 9, path: 'M0 10 4.5 0 9 10M1.6 6.6H7.4' },
  B: { width: 6, path: 'M0 0V10H3.4A2.6 2.6 0 0 0 3.4 4.8H0M3 4.8A2.4 2.4 0 0 0 3 0H0' },
  E: { width: 5.5, path: 'M5.5 0H0V10H5.5M0 5H4.6' },
  H: { width: 7, path: 'M0 0V10M7 0V10M0 5H7' },
  I: { width: 0, path: 'M0 0V10' },
  L: { width: 5.2, path: 'M0 0V10H5.2' },
  M: { width: 9, path: 'M0 10V0L4.5 6.6 9 0V10' },
  N: { width: 7.4, path: 'M0 10V0L7.4 10V0' },
  O: { width: 10, path: 'M5 0A5 5 0 0 1 5 10 5 5 0 0 1 5 0Z' },
  R: { width: 6.2, path: 'M0 10V0H3.4A2.75 2.75 0 0 1 3.4 5.5H0M3.2 5.5 6.2 10' },
  S: {
    width: 6,
    path: 'M5.7 1.7C5.2.6 4.2 0 3 0 1.4 0 .3 1 .3 2.4 .3 4.1 1.7 4.5 3 4.9 4.5 5.3 6 5.8 6 7.5 6 9 4.8 10 3 10 1.6 10 .5 9.4 0 8.2',
  },
  T: { width: 8, path: 'M0 0H8M4 0V10' },
  V: { width: 9, path: 'M0 0 4.5 10 9 0' },
  '0': { width: 5, path: 'M2.5 0C4.2 0 5 1.8 5 5S4.2 10 2.5 10 0 8.2 0 5 .8 0 2.5 0Z' },
  '1': { width: 2.4, path: 'M0 1.8 2.4 0V10' },
  '2': { width: 5, path: 'M.1 2.6C.2 1 1.2 0 2.6 0S5 1 5 2.5C5 3.7 4.3 4.6 3.4 5.7L0 10H5' },
  '5': {
    width: 5,
    path: 'M4.6 0H.7L.3 4.6C.9 4 1.6 3.7 2.5 3.7 4 3.7 5 5 5 6.8S3.9 10 2.4 10C1.3 10 .4 9.5 0 8.5',
  },
  '7': { width: 5, path: 'M0 0H5L1.8 10' },
  '.': { width: 0, path: 'M0 9.9V10' },
  ' ': { width: 2, path: '' },
  x: { width: 4.4, path: 'M0 4 4.4 10M4.4 4 0 10' },
}

const SPACING = 3.4

interface LetteringProps {
  text: string
  /** `x` and `y` are the middle of the text's upper edge, in units of the view box. */
  x: number
  y: number
  height: number
  /** Width of the strokes (`weight`) and space between two letters, for letters that are 10 units high. */
  weight?: number
  spacing?: number
  color?: string
}

export function SvgLettering({
  text,
  x,
  y,
  height,
  weight = 1.6,
  spacing = SPACING,
  color = 'currentColor',
}: LetteringProps) {
  const scale = height / 10
  const { letters, width } = layOutLetters(text, spacing)
  return (
    <g
      transform={`translate(${x - (width * scale) / 2} ${y}) scale(${scale})`}
      fill="none"
      stroke={color}
      strokeWidth={weight}
      strokeLinecap="round"
      strokeLinejoin="round"
    >
      {letters.map(({ left, path }) => (
        <path key={left} d={path} transform={`translate(${left} 0)`} />
      ))}
    </g>
  )
}

/** Returns the width of a text with this height, with the default spacing. */
export function getSvgLetteringWidth(text: string, height: number): number {
  return (layOutLetters(text, SPACING).width * height) / 10
}

function layOutLetters(text: string, spacing: number) {
  let width = -spacing
  const letters = [...text].flatMap(letter => {
    const glyph = GLYPHS[letter]
    if (!glyph) return []
    const left = width + spacing
    width = left + glyph.width
    return { left, path: glyph.path }
  })
  return { letters, width }
}
