import { expect, it } from 'vitest'
import '@/core/texts/all-texts'
import { appI18n } from '@/core/texts/app-i18n'
import {
  convertHtmlToPlainText,
  humanizeKey,
  validateCallbackUrl,
  validateRemotePbxId,
  validateWorkstationAddress,
} from './integration-rules'

const { t } = appI18n

it.each(['ab', 'Vantri-43aC-Eaq7'])('accepts the id %s', id =>
  expect(validateRemotePbxId(t, id)).toBeUndefined(),
)
it.each(['', 'a', '-ab', 'ab-', 'a_b'])('rejects the id "%s"', id =>
  expect(validateRemotePbxId(t, id)).toBeTruthy(),
)

it.each([
  [' https://www.example.com/events ', undefined],
  ['   ', 'Required'],
  ['http://www.example.com', 'Must be a valid secure (https://) URL'],
  ['https://', 'Must be a valid secure (https://) URL'],
])('validates the callback URL "%s"', (text, error) => expect(validateCallbackUrl(t, text)).toBe(error))

it.each([
  ['', undefined],
  ['192.168.1.1', undefined],
  ['10.0.0.1:8888', undefined],
  ['192.168.01.1', 'IP'],
  ['256.1.1.1', 'IP'],
  ['1.2.3', 'IP'],
  ['1.2.3.4.', 'IP'],
  ['1.2.3.4:80:90', 'IP'],
  ['1.2.3.4:0', 'PORT'],
  ['1.2.3.4:65536', 'PORT'],
  ['1.2.3.4:', 'PORT'],
])('validates the workstation address "%s"', (text, problem) => {
  const error = validateWorkstationAddress(t, text)
  if (problem) expect(error).toContain(problem)
  else expect(error).toBeUndefined()
})

it('formats keys and HTML from the service as plain text', () => {
  expect(humanizeKey('open_dental-v2')).toBe('Open Dental V2')
  expect(humanizeKey(null)).toBe('')
  expect(convertHtmlToPlainText('<p>Calls &amp; texts</p><p>in <b>one</b> place</p>')).toBe(
    'Calls & texts\nin one place',
  )
  expect(convertHtmlToPlainText(null)).toBe('')
})
