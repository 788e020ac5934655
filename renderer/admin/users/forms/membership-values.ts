import type { TFunction } from 'i18next'
import type { PbxMembership, PbxMembershipChanges } from '@/core/service/users'

/** The settings of a user on one PBX, named like the fields of the service. */
export interface PbxMembershipFormValues {
  fax_title: string
  sending_fax_email: string
  sending_fax_number: string
  pin: string
}

export const NEW_PBX_MEMBERSHIP_FORM_VALUES: PbxMembershipFormValues = {
  fax_title: '',
  sending_fax_email: '',
  sending_fax_number: '',
  pin: '',
}

const EMAIL = /^[^@\s]+@[A-Za-z0-9-]+(?:\.[A-Za-z0-9-]+)+$/

/** Checks the email address. The service validates all other fields. */
export function validatePbxMembership(t: TFunction, values: PbxMembershipFormValues) {
  const email = values.sending_fax_email.trim()
  return { sending_fax_email: !email || EMAIL.test(email) ? undefined : t('users.pbxUserForm.invalidEmail') }
}

export function toPbxMembershipFormValues(membership: PbxMembership): PbxMembershipFormValues {
  const { fax_title, sending_fax_email, sending_fax_number, pin } = membership
  return {
    fax_title: fax_title ?? '',
    sending_fax_email: sending_fax_email ?? '',
    sending_fax_number: sending_fax_number ?? '',
    pin: pin == null ? '' : String(pin),
  }
}

/** Returns only the fields that were filled in. */
export function toNewPbxMembershipBody(values: PbxMembershipFormValues): PbxMembershipChanges {
  const { fax_title, sending_fax_number, pin } = values
  const sending_fax_email = values.sending_fax_email.trim()
  return {
    ...(fax_title && { fax_title }),
    ...(sending_fax_email && { sending_fax_email }),
    ...(sending_fax_number && { sending_fax_number }),
    ...(pin && { pin: Number(pin) }),
  }
}

/** Converts the changed fields. Cleared ones are included, so that the service clears them too. */
export function toPbxMembershipUpdateBody({
  pin,
  sending_fax_email,
  ...texts
}: Partial<PbxMembershipFormValues>): PbxMembershipChanges {
  return {
    ...texts,
    ...(sending_fax_email !== undefined && { sending_fax_email: sending_fax_email.trim() }),
    ...(pin !== undefined && { pin: pin === '' ? null : Number(pin) }),
  }
}
