import { expect, it } from 'vitest'
import { sortPhoneNumbersForPurpose } from './sort-numbers'

it('lists the numbers for caller ids or faxes first', () => {
  const numbers = [
    { name: 'Clinic' },
    { name: 'Recalls', type: 'caller_id' },
    { name: 'Second FAX' },
    { name: 'Annex' },
  ].map((entry, id) => ({ ...entry, id, pbx_id: 1, number: '', number_for_display: '' }))
  const namesFor = (use: 'callerId' | 'fax') =>
    sortPhoneNumbersForPurpose(use, numbers).map(({ name }) => name)
  expect(namesFor('callerId')).toEqual(['Recalls', 'Annex', 'Clinic', 'Second FAX'])
  expect(namesFor('fax')).toEqual(['Second FAX', 'Annex', 'Clinic', 'Recalls'])
})
