import type { TFunction } from 'i18next'
import { INVALID_LOCAL_AREA_CODES } from '@/core/formats/area-codes'
import { isEmailList } from '../email-list'
import type { ExtensionFieldCheckResults } from '../use-extension-form'
import type { CallerIdOption } from './caller-id'
import { isDialableNumber, type LineFormValues } from './line-values'

/** Checks the required fields that only lines have. */
export function validateRequiredLineFields(
  t: TFunction,
  values: LineFormValues,
): ExtensionFieldCheckResults<LineFormValues> {
  const notice = t('extensions.edit.line.requiredFields')
  const text = t('form.required')
  return [
    values.location_id === null && { field: 'location_id', text, notice },
    values.assigned_voip_profile_id === null && { field: 'assigned_voip_profile_id', text, notice },
  ]
}

/** Checks what `validateRequiredLineFields` doesn't check. Skips hidden fields: the user cannot correct them. */
export function validateOtherLineFields(
  t: TFunction,
  values: LineFormValues,
  callerIds: readonly CallerIdOption[] | undefined,
): ExtensionFieldCheckResults<LineFormValues> {
  const notifies = values.voicemail_enabled && values.send_email_notifications
  const areaCode = values.outbound_local_area_code.trim()
  return [
    values.findme_mode === '1' &&
      !values.findme_cellphone.trim() && {
        field: 'findme_cellphone',
        text: t('extensions.edit.line.findMe.numberRequired'),
      },
    values.findme_cellphone.trim() !== '' &&
      !isDialableNumber(values.findme_cellphone) && {
        field: 'findme_cellphone',
        text: t('extensions.edit.line.findMe.numberInvalid'),
      },
    notifies &&
      !values.message_email_address && {
        field: 'message_email_address',
        text: t('extensions.edit.line.emailRequired'),
      },
    notifies &&
      !isEmailList(values.message_email_address) && {
        field: 'message_email_address',
        text: t('extensions.edit.emailFormatInvalid'),
      },
    values.outbound_extension &&
      !isDialableNumber(values.forwarding_number) && {
        field: 'forwarding_number',
        text: t('form.required'),
        notice: t('extensions.edit.reviewRequiredFields'),
      },
    INVALID_LOCAL_AREA_CODES.includes(areaCode) && {
      field: 'outbound_local_area_code',
      text: t('extensions.edit.line.localAreaCodeInvalid', { areaCode }),
      notice: t('extensions.edit.line.localAreaCodeNotAllowed', { areaCode }),
    },
    callerIds?.length === 0 && {
      field: 'outbound_external_callerid',
      text: t('extensions.edit.line.outboundCallerIdNoOptions'),
    },
    callerIds !== undefined &&
      !values.outbound_external_callerid && {
        field: 'outbound_external_callerid',
        text: t('extensions.edit.line.outboundCallerIdRequired'),
      },
  ]
}
