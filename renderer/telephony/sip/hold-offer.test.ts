import { expect, it } from 'vitest'
import { getDescriptionWithHoldDirection } from './hold-offer'

const lines = (...text: string[]) => text.map(line => `${line}\r\n`).join('')

it.each([
  ['holds', true, lines('m=audio 9', 'a=mid:0', 'a=sendrecv'), lines('m=audio 9', 'a=mid:0', 'a=sendonly')],
  ['resumes', false, lines('m=audio 9', 'a=inactive'), lines('m=audio 9', 'a=sendrecv')],
  [
    'holds without a direction',
    true,
    lines('v=0', 'm=audio 9', 'a=mid:0'),
    lines('v=0', 'm=audio 9', 'a=sendonly', 'a=mid:0'),
  ],
])('%s', async (_what, isOnHold, sdp, expected) => {
  expect(await getDescriptionWithHoldDirection({ type: 'offer', sdp }, isOnHold)).toEqual({
    type: 'offer',
    sdp: expected,
  })
  expect(await getDescriptionWithHoldDirection({ type: 'answer', sdp }, isOnHold)).toEqual({
    type: 'answer',
    sdp,
  })
})

it('rejects an empty description', async () => {
  await expect(getDescriptionWithHoldDirection({ type: 'offer' }, true)).rejects.toThrow('Invalid SDP')
})
