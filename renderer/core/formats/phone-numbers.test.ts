import { expect, it } from 'vitest'
import { setApiEnvironment } from '../platform/environment'
import {
  formatNationalPhoneNumber,
  formatPhoneNumber,
  formatPhoneNumberInput,
  formatPhoneNumberLocal,
  isEmergencyNumber,
  sanitizePhoneNumber,
  toDialableNumber,
  toE164PhoneNumber,
} from './phone-numbers'

it.each([
  ['101', '101', '101'],
  ['*72 (555)', '*72555', '*72555'],
  ['+12125551234', '+1 (212) 555-1234', '+1 (212) 555-1234'],
  ['+442079460958', '+44 20 7946 0958', '+44 20 7946 0958'],
  ['1 (212) 555-1234', '(212) 555-1234', '12125551234'],
  ['02079460958', '02079460958', '020 7946 0958'],
  // Invalid numbers are formatted like valid ones.
  ['5550100199', '(555) 010-0199', '055 5010 0199'],
  ['5551234', '555-1234', '5551234'],
  ['12345678', '(123) 456-78', '12345678'],
  ['anonymous', '', ''],
  [undefined, '', ''],
])('formats %s as %s in the US and as %s in the UK', (text, american, british) => {
  expect(formatPhoneNumber(text)).toBe(american)
  setApiEnvironment('production_uk')
  expect(formatPhoneNumber(text)).toBe(british)
})

it('omits the country code of domestic numbers', () => {
  const numbers = ['+12125551234', '2125551234', '+442079460958', 'VANTRI', '']
  expect(numbers.map(formatPhoneNumberLocal)).toEqual([
    '(212) 555-1234',
    '(212) 555-1234',
    '+44 20 7946 0958',
    '',
    '',
  ])
  expect(numbers.map(formatNationalPhoneNumber)).toEqual([
    '(212) 555-1234',
    '(212) 555-1234',
    '+44 20 7946 0958',
    'VANTRI',
    '',
  ])
  setApiEnvironment('production_uk')
  expect(formatNationalPhoneNumber('02079460958')).toBe('020 7946 0958')
  expect(formatPhoneNumberLocal('+442079460958')).toBe('020 7946 0958')
})

it.each([
  ['1 (212) 555-1234', '2125551234', '+12125551234'],
  ['+1 (212) 555-1234', '+12125551234', '+12125551234'],
  ['*72', '*72', null],
  ['', '', null],
])('normalizes %s', (text, sanitized, e164) => {
  expect([sanitizePhoneNumber(text), toE164PhoneNumber(text)]).toEqual([sanitized, e164])
})

it('removes an extension after the number', () => {
  const numbers = {
    '(202) 555-0143 x12': '2025550143',
    '(202) 555-0143 Ext: 12 (mornings)': '2025550143',
    '202-555-0143#12': '2025550143',
    '2025550143,,12': '2025550143',
    '555-0143 (ext. 7)': '5550143',
    '+12025550143;ext=12': '+12025550143',
    '+44,20,7946,0958': '+442079460958',
    '*72 2025550143': '*722025550143',
    '1003': '1003',
    '+': '',
  }
  expect(Object.keys(numbers).map(toDialableNumber)).toEqual(Object.values(numbers))
})

it.each(['x12', ' ext. 12', '#12', ',12'])(
  'does not add the digits of a typed "%s" to the number',
  extension => {
    const typed = [...`2025550143${extension}`].reduce((text, key) => formatPhoneNumberInput(text + key), '')
    expect(typed).toMatch(/^\(202\) 555-0143\D+12$/)
    expect(toDialableNumber(typed)).toBe('2025550143')
  },
)

it.each(['२०२५५५०१४३', '౨౦౨౫౫౫౦౧౪౩', '２０２５５５０１４３', '＋１２０２５５５０１４３'])(
  'converts the digits of %s',
  text => {
    expect([formatPhoneNumber(text), formatPhoneNumberLocal(text)]).toContain('(202) 555-0143')
    expect(toDialableNumber(text)).toMatch(/^(\+1)?2025550143$/)
    expect(toE164PhoneNumber(text)).toBe('+12025550143')
  },
)

it('recognizes the emergency numbers of the region', () => {
  const numbers = ['911', '+911', ' +1 (911)', '999', '112', '+44 999', '1911', '+19115550100']
  expect(numbers.filter(isEmergencyNumber)).toEqual(['911', '+911', ' +1 (911)'])
  setApiEnvironment('production_uk')
  expect(numbers.filter(isEmergencyNumber)).toEqual(['999', '112', '+44 999'])
})
