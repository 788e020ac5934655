import { expect, it } from 'vitest'
import { fillPersonLinkTemplate, hasPersonLinkValues, PersonLinkTokens } from './person-link'

const values = { callerNumber: '+15551234567', contactId: 'a/b?c' }

it.each([
  ['https://x.example/@@callerNumber?n=@@callerNumber', 'https://x.example/+15551234567?n=%2B15551234567'],
  ['https://x.example/@@contactId/@@patientDisplayId', 'https://x.example/a%2Fb%3Fc/'],
  ['', undefined],
])('fills the placeholders of %o', (template, link) => {
  expect(fillPersonLinkTemplate(template, values)).toBe(link)
})

it('recognizes a link without any values', () => {
  expect(hasPersonLinkValues('https://x.example/@@callerNumber', values)).toBe(true)
  expect(hasPersonLinkValues(`https://x.example/${PersonLinkTokens.patientDisplayId}`, values)).toBe(false)
})
