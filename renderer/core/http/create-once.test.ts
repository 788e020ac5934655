/*
 * Checks what `createRecordOnce` returns, throws and sends when responses get lost, with arrays in
 * memory as the service. The mocks store a record or not, and then answer or throw a failed
 * response. `findEqual` reads the same array, so a test can compare what the caller learns with
 * what was stored. Attempts are remembered in maps of the module that outlive a test, so the tests
 * use different keys. Where time matters, only `setTimeout` or only `Date` is faked, and the rest
 * runs normally.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ApiFailureReason, FailedApiResponse } from './api-response'
import { createRecordOnce, UnknownOutcomeError } from './create-once'

afterEach(() => void vi.useRealTimers())

const fail = (problem: ApiFailureReason, status = 0): FailedApiResponse => ({
  ok: false,
  data: null,
  status,
  problem,
})
/**
 * Status 0 means that no response arrived. The record may exist then, whereas `REJECTED` proves
 * that it doesn't.
 */
const LOST = fail('NETWORK_ERROR')
const REJECTED = fail('CLIENT_ERROR', 400)

interface Office {
  id: number
  name: string
}

type Outcome = 'done' | 'response lost' | 'connection lost' | 'request lost' | 'rejected'

/** Mocks a service that contains the office of another user. Each request to it has the next of the given outcomes. */
function startService(...outcomes: Outcome[]) {
  const offices: Office[] = [{ id: 1, name: 'Annex' }]
  const listFailures: FailedApiResponse[] = []
  const create = vi.fn(async (name: string) => {
    const outcome = outcomes.shift()
    if (outcome === 'rejected') throw REJECTED
    // Thrown before the office is stored, unlike the lost responses below. The caller gets the
    // same failure in both cases, and only the list tells them apart.
    if (outcome === 'request lost') throw LOST
    const office = { id: offices.length + 1, name }
    offices.push(office)
    // The next three reads of the list fail as well, so the attempt can't find out that its office
    // was stored.
    if (outcome === 'connection lost') listFailures.push(LOST, LOST, LOST)
    if (outcome !== 'done') throw LOST
    return office
  })
  const createOffice = (name: string) =>
    createRecordOnce({
      key: [`office of ${expect.getState().currentTestName}`, name],
      create: () => create(name),
      findEqual: async () => {
        const failure = listFailures.shift()
        if (failure) throw failure
        return offices.filter(office => office.name === name)
      },
    })
  return { offices, listFailures, create, createOffice }
}

test.each([
  ['a response', ['done'], { id: 2 }, 2],
  ['a lost response', ['response lost'], { id: 2 }, 2],
  ['a lost request', ['request lost'], LOST, 1],
  ['a rejection', ['rejected'], REJECTED, 1],
] as const)(
  'after %s the caller learns whether the record exists',
  async (_name, outcomes, expected, count) => {
    const { offices, createOffice } = startService(...outcomes)
    // The equal office of another user must not be mistaken for the new one.
    await expect(createOffice('Annex').catch(failure => failure)).resolves.toMatchObject(expected)
    expect(offices).toHaveLength(count)
  },
)

test('another attempt looks first for what the first one may have created, and a third creates another', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const { offices, create, createOffice } = startService('connection lost', 'done')
  const first = createOffice('Annex').catch(failure => failure)
  await vi.runAllTimersAsync()
  expect(await first).toBeInstanceOf(UnknownOutcomeError)
  // The first attempt knew only office 1 beforehand, so office 2 counts as its result and nothing
  // is sent. This completes the attempt, and the next call sends a request of its own.
  expect(await createOffice('Annex')).toMatchObject({ id: 2 })
  expect(create).toHaveBeenCalledOnce()
  expect(await createOffice('Annex')).toMatchObject({ id: 3 })
  expect(offices).toHaveLength(3)
})

test.each([
  ['the request', fail('TIMEOUT_ERROR')],
  ['a gateway', fail('SERVER_ERROR', 504)],
])('waits for a service that needs longer than the time limit of %s', async (limit, timeout) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const letters: { id: number }[] = []
  const create = vi.fn().mockRejectedValue(timeout)
  const sendLetter = () =>
    createRecordOnce({ key: [`letter, ${limit}`], create, findEqual: async () => [...letters] })
  // After a timeout, the list is read at once and then up to six times, 5 seconds apart. A letter
  // that is stored after 20 seconds is therefore still found within the 25 seconds below.
  setTimeout(() => letters.push({ id: 1 }), 20_000)
  const slow = sendLetter()
  await vi.advanceTimersByTimeAsync(25_000)
  expect(await slow).toEqual({ id: 1 })
  const lost = sendLetter().catch(failure => failure)
  // The second letter never arrives. Letter 1 existed before this attempt and doesn't count, so
  // after the last check at 30 seconds the original failure is thrown.
  await vi.advanceTimersByTimeAsync(30_000)
  expect(await lost).toBe(timeout)
  expect(create).toHaveBeenCalledTimes(2)
})

test('without a connection nothing is sent; a list that fails for another reason doesn’t prevent it', async () => {
  const { listFailures, create, createOffice } = startService('response lost')
  // The list is read before the request. Status 0 stops the attempt there, so the outcome
  // `response lost` remains for the next one.
  listFailures.push(LOST)
  await expect(createOffice('Depot')).rejects.toBe(LOST)
  expect(create).not.toHaveBeenCalled()
  // With a status, the list failure lets the request go out. As the earlier ids are unknown, the
  // lost response can't be resolved afterwards.
  listFailures.push(fail('SERVER_ERROR', 500))
  await expect(createOffice('Depot')).rejects.toBeInstanceOf(UnknownOutcomeError)
})

test('an attempt fails at once after the session has expired, which cancels all requests', async () => {
  // The faked timers are never advanced. If the attempt waited before reading the list again, it
  // would not settle and the test would time out.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const cancel = async () => {
    throw fail('CANCEL_ERROR')
  }
  const attempt = createRecordOnce({
    key: ['text', 'expired'],
    create: cancel,
    findEqual: async ({ isFresh }) => (isFresh ? cancel() : []),
  })
  await expect(attempt).rejects.toBeInstanceOf(UnknownOutcomeError)
})

test('a record results from one attempt only, and from none that failed long before', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const faxes: { id: number; createdAt: number }[] = []
  // Puts the latest fax first, as `findEqual` requires. The search takes the last match in the
  // list, which is the earliest fax.
  const addFax = () => faxes.unshift({ id: faxes.length + 1, createdAt: Date.now() })
  let isServiceDown = true
  const sendFax = (document: string) =>
    createRecordOnce({
      key: ['fax', document],
      create: async () => {
        if (isServiceDown) throw LOST
        addFax()
        return faxes[0]
      },
      findEqual: async ({ createdBefore }) => faxes.filter(({ createdAt }) => createdAt <= createdBefore),
    })
  const documents = ['referral', 'x-ray', 'letter']
  for (const document of documents) await expect(sendFax(document)).rejects.toBe(LOST)
  isServiceDown = false
  expect(await sendFax('referral')).toMatchObject({ id: 1 })
  // Fax 1 is also new to this attempt, but it already belongs to the referral. A second fax must
  // be sent.
  expect(await sendFax('x-ray')).toMatchObject({ id: 2 })
  vi.advanceTimersByTime(10 * 60_000)
  // A colleague sends a fax to the same number.
  addFax()
  // The service gets 5 minutes after a failure to create the record. Fax 3 came after 10 minutes,
  // so `createdBefore` leaves it out and the letter is sent as fax 4.
  expect(await sendFax('letter')).toMatchObject({ id: 4 })

  isServiceDown = true
  for (const document of ['bill', 'reminder']) {
    await expect(sendFax(document)).rejects.toBe(LOST)
    // The service was only slow.
    addFax()
  }
  // Faxes 5 and 6 are both new to the bill, which gets the earlier one. The reminder knew fax 5
  // before its own request, so fax 6 remains for it.
  expect(await sendFax('bill')).toMatchObject({ id: 5 })
  expect(await sendFax('reminder')).toMatchObject({ id: 6 })
})

test('a text that arrived after its attempt had failed isn’t taken for an equal one of the next day', async () => {
  vi.useFakeTimers({ toFake: ['Date'] })
  const texts: { id: number }[] = []
  const addText = async () => {
    const text = { id: texts.length + 1 }
    texts.unshift(text)
    return text
  }
  const create = vi.fn(addText).mockRejectedValueOnce(LOST)
  const sendText = () =>
    createRecordOnce({ key: ['text', 'Please call us.'], create, findEqual: async () => [...texts] })
  await expect(sendText()).rejects.toBe(LOST)
  // The user sees that the text has arrived, and doesn't send it again.
  await addText()
  // A failed attempt is remembered for an hour. After a day, text 1 is among the earlier records
  // of a new attempt, so the text is sent again as number 2.
  vi.advanceTimersByTime(24 * 60 * 60_000)
  expect(await sendText()).toEqual({ id: 2 })
})
