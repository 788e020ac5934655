/*
 * Tests how phone numbers are formatted, dialed and compared under American and British rules. The
 * region is shared state: the functions under test read it at each call, so a test sets it before
 * the calls that depend on it, and tests that don't set it expect American results. Larger tables
 * send one text through several routes, such as raw, formatted at once and typed key by key,
 * because the formatting of the field must not change the number that is dialed.
 */
import parsePhoneNumber from 'libphonenumber-js/min'
import { expect, it } from 'vitest'
import { setApiEnvironment } from '../platform/environment'
import {
  formatNationalPhoneNumber,
  formatPartyNumber,
  formatPhoneNumber,
  formatPhoneNumberInput,
  formatPhoneNumberLocal,
  hasSeveralPhoneNumbers,
  isEmergencyNumber,
  isSamePhoneNumber,
  toDialableNumber,
  toE164PhoneNumber,
} from './phone-numbers'
import examples from './phone-numbers.tsv?raw'

/**
 * Any region other than "UK", including undefined, selects the American rules.
 */
const setRegion = (region: string | undefined) =>
  setApiEnvironment(region === 'UK' ? 'production_uk' : 'production')

/** Types one character after the other, and returns the text of the field. */
const type = (text: string) => [...text].reduce((typed, key) => formatPhoneNumberInput(typed + key), '')

// The columns are the text, the American result and the British one. The same digits can differ:
// 00 is an exit code only in the UK, so 0012025550143 becomes +1 (202) 555-0143 there and stays
// bare in the US.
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
  ['011 52 81 8345 6789', '+52 81 8345 6789', '011528183456789'],
  ['00 1 202 555 0143', '0012025550143', '+1 (202) 555-0143'],
  ['202-555-0143 press 2', '(202) 555-0143', '2025550143'],
  ['+1 (202) 555-0143 (2)', '+1 (202) 555-0143', '+1 (202) 555-0143'],
  ['+44 20 7946 0958 / 0959', '+44 20 7946 0958', '+44 20 7946 0958'],
  ['+44207946', '+44 207946', '+44 207946'],
  ['anonymous', '', ''],
  [undefined, '', ''],
])('formats %s as %s in the US and as %s in the UK', (text, american, british) => {
  // Must run before the switch to the UK. The case ends in the UK, so the next one needs the
  // region to be back at the US when it starts.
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
  // Differs from the list above only for VANTRI: a text without digits formats to an empty string,
  // and the function then returns the text itself.
  expect(numbers.map(formatNationalPhoneNumber)).toEqual([
    '(212) 555-1234',
    '(212) 555-1234',
    '+44 20 7946 0958',
    'VANTRI',
    '',
  ])
  setApiEnvironment('production_uk')
  expect(formatNationalPhoneNumber('02079460958')).toBe('020 7946 0958')
  // Only this function drops +44. In the UK, `formatNationalPhoneNumber` uses `formatPhoneNumber`,
  // which keeps the code.
  expect(formatPhoneNumberLocal('+442079460958')).toBe('020 7946 0958')
})

/**
 * Trimming removes the line break at the end, which would otherwise add an empty example. The
 * first row holds the column names.
 */
const EXAMPLES = examples
  .trim()
  .split('\n')
  .slice(1)
  .map(line => {
    const [region, text = '', number = ''] = line.split('\t')
    // A real tab or line break would split the row, so the table spells them as escapes. Only
    // these three escapes are decoded.
    return { region, text: text.replace(/\\t|\\n|\\u200e/g, code => JSON.parse(`"${code}"`)), number }
  })

it.each(EXAMPLES)('dials $number for "$text" ($region), pasted, typed or prefilled', example => {
  const { region, text, number } = example
  setRegion(region)
  // If the expected number starts with a plus, 2025550143 and +12025550143 count as equal, because
  // both are converted to E.164. Otherwise the dialed characters must match exactly.
  const toExpectedForm = (dialable: string) =>
    number.startsWith('+') ? parsePhoneNumber(dialable, region === 'UK' ? 'GB' : 'US')?.number : dialable
  const dialable = toDialableNumber(text)
  const prefilled = formatPhoneNumberInput(dialable)
  // Includes the result itself and its formatted form: dialing a number that was already converted
  // must not change it again.
  for (const entered of [text, formatPhoneNumberInput(text), type(text), dialable, prefilled]) {
    expect(toExpectedForm(toDialableNumber(entered)), entered).toBe(number)
  }
})

// Words on the keypad become digits, so CARE gives 2273, but a single letter O or l among digits
// is dropped. 2O2-555-0143 therefore keeps nine digits.
it.each([
  // Without the right digits, the call must fail.
  ['US', '2O2-555-0143', '225550143'],
  ['US', '202-555-0l43', '202555043'],
  ['US', '202-555-O143', '202555143'],
  ['US', '91 98 76 54 32 10', '919876543210'],
  ['UK', '011 44 20 7946 0958', '011442079460958'],
  ['UK', '011 4420 7946 0958', '011442079460958'],
  // The digits after a local number would complete the number of a stranger.
  ['US', '445-3143x201', '4453143'],
  ['US', '445-3143 (201)', '4453143'],
  ['UK', '7946 0958, 12', '79460958'],
  ['US', '2103-Office', '2103'],
  ['US', '1003@202.255.201.3', '1003'],
  ['US', '202-555-0143²', '2025550143'],
  ['US', '202-555-0143 12', '2025550143'],
  ['US', '202 555 0143 202 555 0188', '2025550143'],
  ['US', '555-0143 2nd floor', '5550143'],
  ['UK', '0800 1111 24h', '08001111'],
  ['US', '9,2025550143', '92025550143'],
  ['US', '**1003', '**1003'],
  ['US', '+44,20,7946,0958', '+442079460958'],
  ['US', '+49 33203/12345', '+493320312345'],
  ['US', '+49 30 901820 / 901821', '+4930901820'],
  ['UK', '+44 (0)7700 900123', '+447700900123'],
  ['UK', '20 7946 0958', '02079460958'],
  ['US', '(800) 555-CARE now', '8005552273'],
  ['UK', '0800-REVERSE', '08007383773'],
])('reads "%s": "%s" as %s', (region, text, number) => {
  setRegion(region)
  // Typing reformats the text after each key, so an early change of separators could alter how the
  // later characters are read.
  expect([text, formatPhoneNumberInput(text), type(text)].map(toDialableNumber)).toEqual([
    number,
    number,
    number,
  ])
})

// 2079460958 stays bare in the UK because its formatted version would gain a 0 that nobody typed.
// 0115281834 stays bare in the US because a leading 0 is not grouped until the exit code yields an
// international number.
it.each([
  ['US', '2025550143', '(202) 555-0143'],
  ['US', '12025550143', '1 (202) 555-0143'],
  ['US', '202.555.0143', '(202) 555-0143'],
  ['US', '011528183456789', '+52 81 8345 6789'],
  ['US', '0115281834', '0115281834'],
  ['US', '(202) 5', '(202) 5'],
  ['US', 'Tel: (202) 555-0143', '(202) 555-0143'],
  ['UK', '02079460958', '020 7946 0958'],
  ['UK', '2079460958', '2079460958'],
  ['UK', '+442079460958', '+44 20 7946 0958'],
])('formats %s numbers: %s as %s while they are typed', (region, text, formatted) => {
  setRegion(region)
  expect(type(text)).toBe(formatted)
})

// In the first case the separators are still those of the field, so they may move: the ten digits
// are regrouped from 4-3-3 to 3-3-4.
it.each([
  ['a digit is added in the middle', '(205) 550-143', '(2025) 550-143', '(202) 555-0143'],
  ['the last digits are deleted', '(202) 555-0143', '(202) 555-', '(202) 555-'],
  ['the area code is replaced', '(202) 555-0143', '(+52 81) 555-0143', '(+52 81) 555-0143'],
  ['a digit too many is typed', '(202) 555-0143', '(202) 555-01430', '(202) 555-01430'],
  ['a note is added', '(202) 555-0143', '(202) 555-0143 (2', '(202) 555-0143 (2'],
])('keeps the number as shown when %s', (_change, shown, changed, formatted) => {
  // The starting text must be one that the field itself leaves alone.
  expect(formatPhoneNumberInput(shown)).toBe(shown)
  expect(formatPhoneNumberInput(changed)).toBe(formatted)
})

// (818) 345-6789 would be read as +18183456789, which isn't the Mexican number, so the text of the
// service is rejected. "Front desk" stays because its number has no plus, which skips the
// comparison.
it.each([
  ['+528183456789', '(818) 345-6789', '+52 81 8345 6789'],
  ['+12025550143', '(202) 555-0143', '(202) 555-0143'],
  ['2025550143', 'Front desk', 'Front desk'],
  ['+12025550143', null, '+1 (202) 555-0143'],
  [undefined, null, ''],
])('shows %s, which the service formats as %s, as %s', (number, formatted, shown) => {
  expect(formatPartyNumber({ phone_number: number ? { number } : null, formatted })).toBe(shown)
})

it('compares numbers in different formats', () => {
  const isSame = (text: string) => isSamePhoneNumber('+12025550143', text)
  const numbers = ['(202) 555-0143 x12', '1-202-555-0143', '5550143', '+442025550143', '']
  expect(numbers.map(isSame)).toEqual([true, true, false, false, false])
  // Star codes have no E.164 form, so the comparison falls back to the dialable characters.
  expect(isSamePhoneNumber('*72 202', '*72202')).toBe(true)
  expect([toE164PhoneNumber('*2025550143'), toE164PhoneNumber('5550143')]).toEqual([null, null])
  setRegion('UK')
  expect([toE164PhoneNumber('141 496 0123'), toE164PhoneNumber('0141 496 0123')]).toEqual([
    null,
    '+441414960123',
  ])
})

it('finds a second phone number, but ignores extensions, notes and slashes within a number', () => {
  const several = [
    '2025550143,2025550188',
    '(202) 555-0143 x12; +44 20 7946 0958',
    'Tel. 202.555.0143 / Fax 202.555.0188',
  ]
  // At most one part of each text is a complete number: 202/555-0143 splits into 202 and 555-0143,
  // and neither is complete.
  const single = [
    '202/555-0143',
    '(202) 555-0143 / 0144',
    '+12025550143,,123456#',
    '+49 33203/12345',
    '101, 102',
  ]
  expect([...several, ...single].filter(hasSeveralPhoneNumbers)).toEqual(several)
})

it.each(['२०२५५५०१४३', '౨౦౨౫౫౫౦౧౪౩', '２０２５５５０１４３', '＋１２０２５５５０１４３'])(
  'converts the digits of %s',
  text => {
    // One match is enough: if the text has a country code, only the second function omits it.
    expect([formatPhoneNumber(text), formatPhoneNumberLocal(text)]).toContain('(202) 555-0143')
    expect(toDialableNumber(text)).toMatch(/^(\+1)?2025550143$/)
    expect(toE164PhoneNumber(text)).toBe('+12025550143')
  },
)

// 9-1-911 combines the 9 for an outside line, the country code 1 and 911. +19115550100 merely
// begins like an emergency number and must not match in either region.
it('recognizes the emergency numbers of the region, also after the codes for an outside line and the country', () => {
  const american = ['911', '+911', ' +1 (911)', '1911', '9911', '9-1-911', '911 (now)']
  const british = ['999', '112', '+44 999', '9999', '9112', '44112']
  const numbers = [...american, ...british, '+19115550100', '1003']
  expect(numbers.filter(isEmergencyNumber)).toEqual(american)
  setRegion('UK')
  expect(numbers.filter(isEmergencyNumber)).toEqual(british)
})
