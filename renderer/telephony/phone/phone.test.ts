import { expect, it, vi } from 'vitest'
import { getApiFamilies } from '@/core/session/use-api'
import { startPhone } from './phone'
import { phoneActions } from './phone-actions'

const reconnect = vi.hoisted(() => vi.fn())
vi.mock('./phone-connection', () => ({
  PhoneConnection: class {
    reconnect = reconnect
    close = () => {}
  },
}))

it('connects anew when asked, also after somebody has asked while there was no phone', () => {
  phoneActions.resetConnection()
  const stop = startPhone({ api: getApiFamilies(), extensionId: 1, audioElementId: 'callAudio' })
  phoneActions.resetConnection()
  phoneActions.resetConnection()
  expect(reconnect).toHaveBeenCalledTimes(2)
  stop()
})
