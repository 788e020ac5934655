import { useEffect, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigation } from 'react-router'
import { consumeFocusReturnTarget } from '@/core/keyboard/focus-return'
import { isInDialogOrMenu } from '@/core/keyboard/key-target'

export const PRODUCT_TITLE = 'Vantri Vavov'
export const PAGE_HEADING_ID = 'page-heading'

/** Translation keys of the titles of the app's areas, by the first segment of their address. */
const NAV_TITLE_KEYS = {
  calls: 'nav.calls',
  'missed-calls': 'nav.missedCalls',
  voicemails: 'nav.voicemail',
  messaging: 'nav.text',
  faxes: 'nav.fax',
  contacts: 'nav.contacts',
  'call-analytics': 'nav.callAnalytics',
  'web-phone': 'nav.webPhone',
  reporting: 'nav.reporting',
  settings: 'nav.settings',
  hotels: 'nav.hotels',
  status: 'nav.status',
  admin: 'baseSettings.admin',
} as const
type NavSection = keyof typeof NAV_TITLE_KEYS

interface PageTitleOptions {
  pbxName: string | undefined
  mainContentId: string
}

/** Sets the document title, and moves the focus when another area of the app opens. */
export function usePageTitle({ pbxName, mainContentId }: PageTitleOptions): { pageName: string | undefined } {
  const { t } = useTranslation()
  const section = getNavSection(useLocation().pathname)
  const pageName = section && t(NAV_TITLE_KEYS[section])
  useEffect(() => {
    document.title = buildDocumentTitle(pageName, pbxName)
    return () => {
      document.title = PRODUCT_TITLE
    }
  }, [pageName, pbxName])

  const isLoading = useNavigation().state === 'loading'
  /** The element that had the focus when the next page started to load. */
  const focusBeforeLoading = useRef<Element>(null)
  useEffect(() => {
    if (isLoading) focusBeforeLoading.current = document.activeElement
  }, [isLoading])

  const shownSection = useRef(section)
  useEffect(() => {
    // The address `/` has no section and redirects to one, so the next page loads from the start.
    if (shownSection.current === undefined) focusBeforeLoading.current = document.activeElement
  }, [])
  useEffect(() => {
    if (shownSection.current === section) return
    shownSection.current = section
    moveFocus(mainContentId, focusBeforeLoading.current)
    focusBeforeLoading.current = null
  }, [section, mainContentId])
  return { pageName }
}

function getNavSection(pathname: string): NavSection | undefined {
  const first = pathname.split('/').find(Boolean)
  return first !== undefined && isNavSection(first) ? first : undefined
}

function buildDocumentTitle(pageName: string | undefined, pbxName: string | undefined): string {
  const pageAndPbx = [pageName, pbxName].filter(Boolean).join(' – ')
  return pageAndPbx ? `${pageAndPbx} | ${PRODUCT_TITLE}` : PRODUCT_TITLE
}

function isNavSection(segment: string): segment is NavSection {
  return Object.hasOwn(NAV_TITLE_KEYS, segment)
}

/** Returns whether the user focused another control while the page was loading. */
function hasFocusMoved(focusBeforeLoading: Element | null): boolean {
  const focused = document.activeElement
  return focusBeforeLoading !== null && focused !== focusBeforeLoading && focused !== document.body
}

/**
 * Moves the focus to the focus return target if there is one, or else to the heading of the new page, so that screen
 * readers announce it. Keeps the focus if the page has already taken it, or if the user moved it or opened a menu
 * during loading.
 */
function moveFocus(mainContentId: string, focusBeforeLoading: Element | null): void {
  const target = consumeFocusReturnTarget()
  if (hasFocusMoved(focusBeforeLoading)) return
  target?.focus({ preventScroll: true })
  const focused = document.activeElement
  if (target && focused === target) return
  const main = document.getElementById(mainContentId)
  if (main?.contains(focused) || isInDialogOrMenu(focused)) return
  const heading = document.getElementById(PAGE_HEADING_ID) ?? main
  heading?.focus({ preventScroll: true })
}
