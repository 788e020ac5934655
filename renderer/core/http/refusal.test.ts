/*
 * Feeds `readRefusal` differently shaped bodies of a status 400 and checks the resulting messages
 * through `groupByField` and `joinMessages`. The other cases are failures that say nothing about
 * the sent values, and expect no messages.
 */
import { expect, it } from 'vitest'
import { groupByField, joinMessages, readRefusal } from './refusal'

const refuse = (data: unknown) => ({ ok: false, status: 400, problem: 'CLIENT_ERROR', data })

// In the lists by field, `detail` and `errors` both give 'Bad'. Grouping keeps the two under `''`
// as 'Bad Bad', while joining drops the repeat.
it.each<[string, unknown, Record<string, string>, string]>([
  ['a text', ' Not today. ', { '': 'Not today.' }, 'Not today.'],
  [
    'a list of parameters',
    { code: 'invalid', message: 'Check the form.', parameters: [{ name: 'email', message: 'Invalid' }, 7] },
    { '': 'Check the form.', email: 'Invalid' },
    'Check the form. Invalid',
  ],
  [
    'lists by field',
    { username: ['Taken', 'Too short', ''], detail: 'Bad', errors: ['Bad'], status: 'x' },
    { '': 'Bad Bad', username: 'Taken Too short' },
    'Bad Taken Too short',
  ],
  [
    'a list of details',
    { errors: [{ detail: ' Taken ' }, { detail: 'Too short!' }, { detail: '' }, {}] },
    { '': 'Taken. Too short.' },
    'Taken. Too short.',
  ],
  ['nothing', null, {}, ''],
])('reads %s', (_form, body, byField, inOneLine) => {
  const refusal = readRefusal(refuse(body))
  expect(refusal.status).toBe(400)
  expect(groupByField(refusal)).toEqual(byField)
  expect(joinMessages(refusal)).toBe(inOneLine)
})

it('takes neither an outage nor the page of a proxy for what is wrong with the values', () => {
  const page = '<html><h1>Request Entity Too Large</h1></html>'
  // 413 is below 500, so here the leading `<` of the body decides. In the next check the status
  // alone does.
  expect(readRefusal({ ...refuse(page), status: 413 })).toEqual({ status: 413, messages: [] })
  expect(readRefusal({ ...refuse({ message: 'KeyError' }), status: 500 }).messages).toEqual([])
})

it('has nothing to say about a fault of the program', () => {
  expect(readRefusal(new TypeError('x'))).toEqual({ status: 0, messages: [] })
})
