// Validation of the forms for phone numbers.
import type { TFunction } from 'i18next'
import parsePhoneNumber from 'libphonenumber-js/min'
import type { PhoneNumberFormValues } from './number-values'

const MAX_CALLER_ID_LENGTH = 15

interface ValidationOptions {
  /** The country of the emergency address. The required fields depend on it. */
  region?: string | undefined
  /** False if the form doesn't show the address. */
  hasAddress?: boolean
}

/** Errors by field. An error of the whole emergency address belongs to `e911_address`. */
type NumberErrors = Partial<Record<keyof PhoneNumberFormValues, string | undefined>>

export function validatePhoneNumberForm(
  t: TFunction,
  values: PhoneNumberFormValues,
  { region, hasAddress = true }: ValidationOptions = {},
): NumberErrors {
  const errors: NumberErrors = {}
  const { name, caller_identification: callerId, campaign_id: campaignId } = values
  const { prepend_string: sourceTracking } = values
  if (!name.trim()) errors.name = t('phoneNumbers.validation.nameRequired')
  if (callerId.length > MAX_CALLER_ID_LENGTH)
    errors.caller_identification = t('phoneNumbers.validation.callerIdTooLong')
  else if (/[^a-z0-9 ]/i.test(callerId))
    errors.caller_identification = t('phoneNumbers.validation.callerIdInvalidChars')
  else if (/^\d+$/.test(callerId))
    errors.caller_identification = t('phoneNumbers.validation.callerIdAllDigits')
  if (campaignId && !/^[a-z0-9]{7}$/i.test(campaignId))
    errors.campaign_id = t('phoneNumbers.validation.campaignIdFormat')
  if (sourceTracking && !/^[a-z0-9]{1,6}$/i.test(sourceTracking))
    errors.prepend_string = t('phoneNumbers.validation.sourceTrackingFormat')
  const missingFields = hasAddress ? getMissingAddressFields(values, region) : []
  if (missingFields.length > 0) {
    for (const field of missingFields) errors[field] = t('webhooks.common.required')
    errors.e911_address = t(
      region === 'GB' ? 'phoneNumbers.validation.e911IncompleteUk' : 'phoneNumbers.validation.e911Incomplete',
    )
  }
  return errors
}

/** Returns the missing fields of an incomplete address. An empty address is allowed. */
function getMissingAddressFields(values: PhoneNumberFormValues, region: string | undefined) {
  const requiredFields = (['e911_address', 'e911_city', 'e911_state', 'e911_postal_code'] as const).filter(
    field => region !== 'GB' || field !== 'e911_state',
  )
  const missingFields = requiredFields.filter(field => !values[field])
  return missingFields.length < requiredFields.length ? missingFields : []
}

interface NewNumberOptions extends ValidationOptions {
  /** The country calling code before the input, such as `+1`. */
  dialPrefix: string
  hasProviders: boolean
}

export function validateNewPhoneNumberForm(
  t: TFunction,
  values: PhoneNumberFormValues,
  { dialPrefix, hasProviders, region }: NewNumberOptions,
): NumberErrors {
  return {
    number: getNumberError(t, addDialPrefix(dialPrefix, values.number), dialPrefix),
    type: values.type ? undefined : t('phoneNumbers.validation.typeRequired'),
    status: values.status ? undefined : t('phoneNumbers.validation.statusRequired'),
    voice_provider:
      hasProviders && !values.voice_provider ? t('phoneNumbers.validation.voiceProviderRequired') : undefined,
    ...validatePhoneNumberForm(t, values, { region }),
  }
}

/** Returns the whole number, also if the prefix beside the field was typed or pasted again. */
export function addDialPrefix(dialPrefix: string, enteredNumber: string): string {
  const text = enteredNumber.trim()
  return text && !text.startsWith(dialPrefix) ? dialPrefix + text : text
}

function getNumberError(t: TFunction, number: string, dialPrefix: string): string | undefined {
  if (!number) return t('phoneNumbers.validation.numberRequired')
  if (!number.startsWith('+')) return t('phoneNumbers.validation.numberMissingCountryCode')
  if (parsePhoneNumber(number)?.isValid()) return undefined
  return t(
    dialPrefix ? 'phoneNumbers.validation.numberInvalidNational' : 'phoneNumbers.validation.numberInvalid',
  )
}
