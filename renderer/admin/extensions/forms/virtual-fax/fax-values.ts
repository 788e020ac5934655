import type { ExtensionType, VirtualFaxRequestBody } from '@/core/service/extension-records'
import { toNumericFlag } from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import { NO_SELECTION_CHANGES, type SelectionChanges } from '@/ui/fields/selection-changes'
import {
  type BasicExtensionFormValues,
  toBasicExtensionBody,
  toBasicExtensionFormValues,
} from '../basic-values'

export type VirtualFaxDetails = ExtensionDetailsOf<typeof ExtensionType.VirtualFax>

export interface VirtualFaxFormValues extends BasicExtensionFormValues {
  receiving_email_destination: string
  /** Whether faxes are secure: recipients read them on a page with a password. */
  allow_message_review: boolean
  secure_fax_download_count: number
  secure_fax_failed_login_retries: number
  secure_fax_link_expiry_minutes: number
  /** A new password, or empty to keep the current one. */
  secure_fax_password: string
  password_again: string
  user_group_ids: SelectionChanges
}

interface FaxDefaults {
  name: string
  number: string
}

export function toVirtualFaxFormValues(
  fax: VirtualFaxDetails | undefined,
  defaults: FaxDefaults,
): VirtualFaxFormValues {
  return {
    ...toBasicExtensionFormValues(fax, defaults),
    receiving_email_destination: fax?.receiving_email_destination ?? '',
    allow_message_review: Boolean(fax?.allow_message_review),
    secure_fax_download_count: fax?.secure_fax_download_count ?? 5,
    secure_fax_failed_login_retries: fax?.secure_fax_failed_login_retries ?? 5,
    secure_fax_link_expiry_minutes: fax?.secure_fax_link_expiry_minutes ?? 2880,
    secure_fax_password: '',
    password_again: '',
    user_group_ids: NO_SELECTION_CHANGES,
  }
}

export function toVirtualFaxBody(values: VirtualFaxFormValues): VirtualFaxRequestBody {
  const { password_again, user_group_ids, secure_fax_password: password, ...fields } = values
  return {
    ...fields,
    ...toBasicExtensionBody(values),
    receiving_email_destination: values.receiving_email_destination.trim() || null,
    allow_message_review: toNumericFlag(values.allow_message_review),
    ...(values.allow_message_review && password && { secure_fax_password: password }),
  }
}
