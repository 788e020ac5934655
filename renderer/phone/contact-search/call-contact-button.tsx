/*
 * Renders a call button with up to two parts: the main part calls the default number, and an arrow
 * opens a menu with all numbers. Choosing a menu entry calls it at once instead of making it the
 * new default. Both ways first track an analytics event and then hand the number to `onStartCall`,
 * so the parent decides how the call is started.
 */
import { ChevronDown, Phone } from 'lucide-react'
import { useTranslation } from 'react-i18next'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { WebPhoneAnalyticsEvent } from '@/core/analytics/web-phone-events'
import { formatPhoneNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import type { ContactNumber } from '@/people/contacts/contact-details'
import { MenuListItem } from '@/ui/menu/menu-list-item'
import { MenuPlacement } from '@/ui/menu/popup'
import { useMenu } from '@/ui/menu/use-menu'
import styles from './call-contact-button.module.css'

interface CallContactButtonProps<Callable> {
  /** Name of the contact. Empty if it is unknown. */
  name: string
  /**
   * Can be less than a full `ContactNumber`, such as `{ number }` for a typed number.
   * `onStartCall` gets this same object back.
   */
  defaultNumber: Callable
  numbers?: readonly ContactNumber[]
  /**
   * Receives the default number or an entry of `numbers`, so it must accept both types.
   */
  onStartCall: (number: Callable | ContactNumber) => void
}

const track = (event: WebPhoneAnalyticsEvent) => telemetry.track(AnalyticsNamespace.WEB_PHONE, event)

/** Calls the default number. If the contact has several, a menu offers all of them. */
export function CallContactButton<Callable extends { number: string }>({
  name,
  defaultNumber,
  numbers = [],
  onStartCall,
}: CallContactButtonProps<Callable>) {
  const { t } = useTranslation()
  // Only for the labels. `onStartCall` gets the number as it was passed in, without this
  // formatting.
  const number = formatPhoneNumber(defaultNumber.number)
  // With one entry or none, the arrow is left out, and with it the trigger of the menu. From two
  // entries on, it is shown.
  const hasOthers = numbers.length > 1
  // Hooks must run in the same order on each render, so the menu is also set up when the arrow is
  // missing.
  const { trigger, menu } = useMenu({
    items: numbers.map(entry => ({
      value: entry,
      content: (
        <MenuListItem
          primaryText={t('callContactButton.callNumberWithLabel', {
            number: formatPhoneNumber(entry.number),
            label: capitalizeText(entry.label),
          })}
          rightContent={entry.isPrimary && <span className={styles.badge}>{t('contactItems.primary')}</span>}
        />
      ),
    })),
    menuOptions: { width: '21rem', placement: MenuPlacement.BottomRight, maxHeight: '15rem' },
    // `entry` is the `value` of the chosen item, which is the contact's number object and not its
    // displayed text.
    onSelect: entry => {
      track(WebPhoneAnalyticsEvent.SearchDropdownItemClicked)
      onStartCall(entry)
    },
  })
  return (
    <div className={styles.button}>
      <button
        type="button"
        className={styles.part}
        aria-label={
          name
            ? t('callContactButton.startCallAriaLabel', { name, number })
            : t('callContactButton.startCallNumberAriaLabel', { number })
        }
        onClick={() => {
          // Separate events tell whether the user had other numbers to choose from when calling
          // the default one.
          track(
            hasOthers
              ? WebPhoneAnalyticsEvent.SearchStartCallWithOptionsClicked
              : WebPhoneAnalyticsEvent.SearchStartCallClicked,
          )
          onStartCall(defaultNumber)
        }}
      >
        <Phone size={16} aria-hidden />
        {t('callContactButton.startCall')}
      </button>
      {hasOthers && (
        <button
          type="button"
          className={styles.part}
          aria-label={t('callContactButton.otherNumbersAriaLabel', { name: name || number })}
          {...trigger}
        >
          <ChevronDown size={16} aria-hidden />
        </button>
      )}
      {menu}
    </div>
  )
}
