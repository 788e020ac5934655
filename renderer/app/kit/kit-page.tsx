// Shows samples of the components in the selected theme and color mode. `/kit/toasts` shows only one family. A family
// is a file in `families/` that exports its `samples`. The page finds new files by itself.
import '@/core/texts/all-texts'
import { useLayoutEffect } from 'react'
import { Link, useParams, useSearchParams } from 'react-router'
import { AppThemeProvider } from '@/ui/theme/app-theme-provider'
import { useColorModePreference } from '@/ui/theme/color-mode'
import type { PartnerThemeName } from '@/ui/theme/themes'
import { Toasters } from '@/ui/toast/toasters'
import styles from './kit-page.module.css'
import type { SamplesByComponent } from './samples'

/**
 * `eager` loads every family with the page, so their module code runs even when only one family is
 * shown. The pattern strips the folders and the extension, and needs the `g` flag to do both:
 * './families/toasts.tsx' becomes 'toasts'.
 */
const FAMILIES = Object.entries(
  import.meta.glob<SamplesByComponent>('./families/*.tsx', { eager: true, import: 'samples' }),
).map(([path, samples]) => ({ name: path.replace(/^.*\/|\.tsx$/g, ''), samples }))

const THEMES: PartnerThemeName[] = ['standard', 'halvoro', 'morvane', 'brisala', 'tiblen']
const MODES = ['light', 'dark'] as const

export function UiKitPage() {
  const { family } = useParams()
  const [search] = useSearchParams()
  // Searching the list, instead of casting the parameter, turns a missing or unknown name into
  // 'standard'. The mode falls back to 'light' in the same way.
  const theme = THEMES.find(name => name === search.get('theme')) ?? 'standard'
  const mode = MODES.find(name => name === search.get('mode')) ?? 'light'
  const { setColorMode } = useColorModePreference()
  // Runs before the browser paints, and again when a link changes the mode in the address.
  useLayoutEffect(() => setColorMode(mode), [mode, setColorMode])
  return (
    <AppThemeProvider system={theme}>
      <header className={styles.header}>
        <NavigationLinks
          label="Family"
          options={['', ...FAMILIES.map(({ name }) => name)]}
          current={family ?? ''}
        />
        <NavigationLinks label="Mode" options={MODES} current={mode} parameter="mode" />
        <NavigationLinks label="Theme" options={THEMES} current={theme} parameter="theme" />
      </header>
      <main className={styles.page}>
        <h1 className="visually-hidden">Components</h1>
        {FAMILIES.filter(({ name }) => !family || name === family).flatMap(({ samples }) =>
          Object.entries(samples).map(([name, states]) => (
            <section key={name} aria-label={name}>
              <h2 className={styles.name}>{name}</h2>
              <div className={styles.states}>
                {Object.entries(states).map(([state, content]) => (
                  <figure key={state} className={styles.state}>
                    <figcaption className={styles.caption}>{state}</figcaption>
                    {content}
                  </figure>
                ))}
              </div>
            </section>
          )),
        )}
      </main>
      <Toasters />
    </AppThemeProvider>
  )
}

interface NavigationLinksProps {
  label: string
  options: readonly string[]
  current: string
  /** The query parameter that contains the selected option. Undefined if the path contains the option. */
  parameter?: string
}

/**
 * Renders one link per option and marks the current one. The empty option is labelled 'all' and
 * leads to `/kit/`, where `family` has no value and the filter in `UiKitPage` lets every family
 * through.
 */
function NavigationLinks({ label, options, current, parameter }: NavigationLinksProps) {
  const [search] = useSearchParams()
  const getTarget = (option: string) => {
    // Carries the query along, so the theme and mode survive a change of family.
    if (!parameter) return { pathname: `/kit/${option}`, search: search.toString() }
    // Without a pathname the link stays on the current family. Only its own parameter is replaced:
    // on `?mode=dark`, the theme 'brisala' leads to `?mode=dark&theme=brisala`.
    return { search: new URLSearchParams({ ...Object.fromEntries(search), [parameter]: option }).toString() }
  }
  return (
    <nav aria-label={label} className={styles.links}>
      {options.map(option => (
        <Link key={option} to={getTarget(option)} aria-current={option === current || undefined}>
          {option || 'all'}
        </Link>
      ))}
    </nav>
  )
}
