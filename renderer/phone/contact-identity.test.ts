/*
 * Checks which value wins when a contact record offers several identifiers or names, for both
 * versions of the record. The tests share two base records and spread changes into copies, so a
 * change never reaches another test.
 */
import { expect, it } from 'vitest'
import type { CallContact } from '../../bridge/calls'
import {
  getContactExternalId,
  getContactFirstName,
  getContactStatusLabel,
  getExternalIdentifierValue,
  getPatientDisplayId,
  getPatientIdentifier,
  getPrimaryExternalIdentifier,
  isV2Contact,
} from './contact-identity'

/**
 * The identifiers are in the opposite order to the sources, so code that just took the first one
 * would return "six" instead of "five". The empty display ID of source 6 must count as missing.
 */
const currentContact: CallContact = {
  version: 2,
  phone_number: '',
  contact_external_id: 'own',
  full_name: 'Lena Berg',
  sources: [{ id: 5 }, { id: 6 }],
  external_identifiers: [
    { source_fk_id: 6, external_id_value: 'six', patient_display_id: '' },
    { source_fk_id: 5, external_id_value: 'five', patient_display_id: 'P5', contact_status: 'ACTIVE' },
  ],
}
/**
 * Without sources and identifiers, the lookups end at the contact's own fields. The empty
 * `preferred` is skipped, which makes "Lena" the first name.
 */
const olderContact: CallContact = {
  version: 1,
  phone_number: '',
  contact_external_id: 'own',
  name: { full: 'Lena Berg', first: 'Lena', preferred: '' },
}

it("prefers the identifiers of the contact's first source", () => {
  expect(getPatientDisplayId(currentContact)).toBe('P5')
  expect(getContactStatusLabel(currentContact)).toBe('Active')
  expect([getContactExternalId(currentContact), getPatientIdentifier(currentContact)]).toEqual(['five', 'P5'])
  // Neither a preferred nor a given name is set, so the full name is the last resort.
  expect(getContactFirstName(currentContact)).toBe('Lena Berg')
})

it('uses other sources only if that is requested', () => {
  // No identifier belongs to source 7. Only a search through all of them finds "six", the first in
  // the list.
  const unknownToFirst = { ...currentContact, sources: [{ id: 7 }] }
  expect(getPrimaryExternalIdentifier(unknownToFirst)).toBeUndefined()
  expect(getExternalIdentifierValue(unknownToFirst)).toBeUndefined()
  expect(getExternalIdentifierValue(unknownToFirst, 'external_id_value', true)).toBe('six')
  // Source 6 comes first but has an empty display ID, so the search goes on to "P5" of source 5.
  expect(getPatientIdentifier(unknownToFirst)).toBe('P5')
  // The display ID is read from the first source alone, so "P5" isn't found if the contact has no
  // sources.
  expect(getPatientDisplayId({ ...currentContact, sources: [] })).toBeUndefined()
})

it('reads contacts of version 1', () => {
  expect([currentContact, olderContact].map(isV2Contact)).toEqual([true, false])
  expect([getContactExternalId(olderContact), getPatientIdentifier(olderContact)]).toEqual(['own', 'own'])
  // A requested field on the contact itself takes precedence over `contact_external_id`, so the
  // result is "g1" and not "own".
  expect(
    getContactExternalId({ ...olderContact, guarantor_external_id: 'g1' }, 'guarantor_external_id'),
  ).toBe('g1')
  expect([getContactFirstName(olderContact), getContactStatusLabel(olderContact)]).toEqual([
    'Lena',
    undefined,
  ])
})
