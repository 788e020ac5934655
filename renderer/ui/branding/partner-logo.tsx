// The logos of the partner editions: a mark with the name below it, or beside it in the popup.
import { MORVANE_LOGO_PATH, TIBLEN_LOGO_PATH, VANTRI_LOGO_PATHS } from '@/ui/icons/logo-paths'
import { SvgImage, type SvgImageProps } from '@/ui/icons/svg-image'
import type { IconComponent } from '../icons/icon-component'
import IconVantriLogo from '../icons/icon-vantri-logo'
import { getSvgLetteringWidth, SvgLettering } from '../icons/lettering'

/** What the logos of an edition are drawn from. */
interface Brand {
  title: string
  /** The name in capital letters, with one entry for each line of the logo. */
  lines: string[]
  mark: { path: string; width: number; height: number }
}

export const VANTRI_LOGO_DESIGN: Brand = {
  title: 'Vantri',
  lines: ['VANTRI'],
  mark: { path: `${VANTRI_LOGO_PATHS.left}${VANTRI_LOGO_PATHS.right}`, width: 27, height: 18 },
}
export const HALVORO_LOGO_DESIGN: Brand = {
  title: 'Halvoro',
  lines: [],
  mark: {
    path: 'M1 1H7V8.2C8.6 7.1 10.7 6.5 13 6.5S17.4 7.1 19 8.2V1H25V23H19V17A6 4.8 0 0 0 7 17V23H1Z',
    width: 26,
    height: 24,
  },
}
export const MORVANE_LOGO_DESIGN: Brand = {
  title: 'Morvane',
  lines: ['MORVANE'],
  mark: { path: MORVANE_LOGO_PATH, width: 24, height: 21.4 },
}
export const MORVANE_ELVIO_LOGO_DESIGN: Brand = {
  ...MORVANE_LOGO_DESIGN,
  title: 'Morvane Elvio',
  lines: ['MORVANE', 'ELVIO'],
}
export const BRISALA_LOGO_DESIGN: Brand = {
  title: 'Brisala',
  lines: ['BRISALA'],
  mark: {
    path: 'M1 8C6 1 12 1 17 5S25 9 29 4C27 12 20 14 14 10S5 6 1 8ZM1 18C6 11 12 11 17 15S25 19 29 14C27 22 20 24 14 20S5 16 1 18Z',
    width: 30,
    height: 24,
  },
}
export const TIBLEN_LOGO_DESIGN: Brand = {
  title: 'Tiblen',
  lines: ['TIBLEN'],
  mark: { path: TIBLEN_LOGO_PATH, width: 18, height: 26 },
}

/** Vantri's own logo. Components use `usePartnerLogo`, which returns the logo of the current edition. */
export const VantriLogo: IconComponent = properties => (
  <IconVantriLogo title={VANTRI_LOGO_DESIGN.title} color="var(--brand-solid)" {...properties} />
)

/** Creates a logo with the name below the mark. The name has the color of the surrounding text. */
export function createLogoComponent(brand: Brand, markColor: string): IconComponent {
  return properties => <Logo brand={brand} markColor={markColor} {...properties} />
}

/** Creates a logo with the name beside the mark. Both have the given color, or else that of the surrounding text. */
export function createPopupLogoComponent(brand: Brand, color?: string): IconComponent {
  return properties => <LogoLine brand={brand} color={color} {...properties} />
}

interface LogoProps extends SvgImageProps {
  brand: Brand
}

function Logo({
  brand: { title, lines, mark },
  markColor,
  ...properties
}: LogoProps & { markColor: string }) {
  const scale = 62 / mark.height
  return (
    <SvgImage viewBox="0 0 200 136" title={title} {...properties}>
      <path
        fill={markColor}
        transform={`translate(${100 - (mark.width * scale) / 2} ${lines.length > 1 ? 4 : 12}) scale(${scale})`}
        d={mark.path}
      />
      {lines.map((line, index) => (
        <SvgLettering
          key={line}
          text={line}
          x={100}
          y={(lines.length > 1 ? 80 : 92) + index * 32}
          height={22 - index * 6}
        />
      ))}
    </SvgImage>
  )
}

function LogoLine({ brand: { title, lines, mark }, ...properties }: LogoProps) {
  const scale = 20 / mark.height
  const text = lines.join(' ')
  const left = mark.width * scale + 8
  const width = getSvgLetteringWidth(text, 11)
  return (
    <SvgImage viewBox={`0 0 ${left + Math.max(width + 2, -6)} 24`} title={title} {...properties}>
      <path fill="currentColor" transform={`translate(1 2) scale(${scale})`} d={mark.path} />
      {text && <SvgLettering text={text} x={left + width / 2} y={6.5} height={11} />}
    </SvgImage>
  )
}
