import { type ReactNode, type RefObject, useEffect, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { ContactsAnalyticsEvent } from '@/core/analytics/contacts-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { announce } from '@/core/announcements/announcer'
import type { ContactSourceKind } from '@/core/formats/contact-sources'
import { formatPhoneNumber, formatPhoneNumberInput, toDialableNumber } from '@/core/formats/phone-numbers'
import { capitalizeText } from '@/core/formats/text'
import { ExtensionBadge } from '@/ui/badge/extension-badge'
import { Field } from '@/ui/fields/field'
import type { MenuRowDefinition } from '@/ui/menu/menu-row'
import { PendingValueDots } from '@/ui/placeholder/pending-value-dots'
import { formatTypedSearch } from '@/ui/search/format-typed-search'
import { getFormattedInput, isPhoneLikeInput } from '@/ui/search/search-value'
import { BaseCombobox } from '@/ui/select/base-combobox'
import styles from './contact-search-input.module.css'
import { type ContactSuggestion, useContactSuggestions } from './contact-suggestions'

const NO_KINDS: ContactSourceKind[] = []

interface ContactSearchInputProps {
  /** A formatted phone number, or any other typed text. */
  value: string
  onValueChange: (text: string) => void
  /** Shown above the field. */
  label?: ReactNode
  /** Contacts from these sources are not suggested. For example, extensions can't receive texts. */
  excludedKinds?: readonly ContactSourceKind[]
  /** Whether the number is invalid. The error is only shown after the user has closed the suggestions. */
  isInvalid?: boolean
  inputRef?: RefObject<HTMLInputElement | null>
}

/** A text field for the recipient of a call, text or fax. It accepts a number, and suggests contacts. */
export function ContactSearchInput({
  value,
  onValueChange,
  label,
  excludedKinds = NO_KINDS,
  isInvalid = false,
  inputRef,
}: ContactSearchInputProps) {
  const { t } = useTranslation()
  const [isExpanded, setIsExpanded] = useState(false)
  const [isTouched, setIsTouched] = useState(false)
  const search = useContactSuggestions(getFormattedInput(value).clean, excludedKinds)
  const { suggestions } = search
  const count = suggestions.length
  // A typed number can be used without suggestions, so no error is shown for it.
  const hasSearchFailed = search.hasFailed && value !== '' && !isPhoneLikeInput(value)
  const isOpen = isExpanded && (count > 0 || hasSearchFailed)
  useEffect(() => {
    if (isOpen && count > 0) announce(t('a11y.recipient.results', { count }))
  }, [isOpen, count, t])

  const handleOpenChange = (next: boolean) => {
    setIsExpanded(next)
    if (next) search.retryFailedSearch()
    else setIsTouched(true)
  }
  const selectSuggestion = (index: number) => {
    const number = suggestions[index]?.number
    if (!number) return
    telemetry.track(
      AnalyticsNamespace.CONTACTS,
      number.isExtension
        ? ContactsAnalyticsEvent.ContactSearchInputExtensionClicked
        : ContactsAnalyticsEvent.ContactSearchInputPhoneNumberClicked,
    )
    onValueChange(formatPhoneNumberInput(toDialableNumber(number.number)))
    handleOpenChange(false)
  }
  return (
    <Field.Root invalid={isInvalid && isTouched && !isOpen}>
      {label && <Field.Label>{label}</Field.Label>}
      <BaseCombobox
        text={value}
        onInput={input => {
          onValueChange(formatTypedSearch(input).label)
          setIsExpanded(true)
        }}
        rows={suggestions.map(toRow)}
        onSelect={selectSuggestion}
        isOpen={isOpen}
        onOpenChange={handleOpenChange}
        message={hasSearchFailed && t('common.genericError')}
        listLabel={t('a11y.recipient.listLabel')}
        placeholder={t('contactSearchInput.placeholder')}
        onEndReached={search.fetchMore}
        staysAtEnd={search.hasMore}
        inputProps={{ 'aria-label': t('a11y.recipient.label') }}
        inputRef={inputRef}
      >
        {search.isLoading && <PendingValueDots label="" />}
      </BaseCombobox>
      <Field.ErrorText>{t('contactSearchInput.invalidPhoneNumber')}</Field.ErrorText>
    </Field.Root>
  )
}

function toRow({ key, name, number }: ContactSuggestion): MenuRowDefinition {
  return { key, isDisabled: !number, content: <SuggestionRow {...{ name, number }} /> }
}

function SuggestionRow({ name, number }: Omit<ContactSuggestion, 'key'>) {
  const { t } = useTranslation()
  return (
    <div className={styles.row}>
      <span className={styles.name}>{capitalizeText(name)}</span>
      {number?.isExtension ? (
        <ExtensionBadge size="sm" extension={number.number} />
      ) : (
        <span className={styles.number}>
          {number
            ? `${capitalizeText(number.label)}: ${formatPhoneNumber(number.number)}`
            : t('contactSearchInput.noNumber')}
        </span>
      )}
    </div>
  )
}
