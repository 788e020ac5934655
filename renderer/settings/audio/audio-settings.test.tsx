import { render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { afterEach, expect, it } from 'vitest'
import { AudioSettings } from './audio-settings'

const REQUEST = /please grant microphone permissions$/

/** Simulates a browser that names its devices once the user allows the microphone. */
function mockBrowser(query: () => Promise<object>, allow = () => {}): void {
  let isAllowed = false
  const mediaDevices = Object.assign(new EventTarget(), {
    enumerateDevices: async () => {
      const name = isAllowed ? 'Headset' : ''
      return ['audioinput', 'audiooutput'].map(kind => ({ kind, deviceId: name, groupId: name, label: name }))
    },
    getUserMedia: async () => {
      isAllowed = true
      allow()
      return { getAudioTracks: () => [{ stop: () => {} }] }
    },
  })
  Object.assign(navigator, { mediaDevices, permissions: { query } })
}
afterEach(() => {
  for (const name of ['mediaDevices', 'permissions']) Reflect.deleteProperty(navigator, name)
})

it.each([
  ['reports the permission', true],
  ['never reports it', false],
])(
  'lists the devices after a click that requests the permission, in a browser that %s',
  async (_what, isReported) => {
    const status = Object.assign(new EventTarget(), { state: 'prompt' })
    const query = async () => {
      if (!isReported) throw new TypeError("'microphone' is not a valid permission name.")
      return status
    }
    mockBrowser(query, () => {
      status.state = 'granted'
      status.dispatchEvent(new Event('change'))
    })
    render(<AudioSettings />)
    await userEvent.click(await screen.findByRole('button', { name: REQUEST }))
    const speaker = await screen.findByRole('combobox', { name: /speakers$/ })
    expect(document.activeElement).toBe(speaker)
    expect(screen.queryByText(REQUEST)).toBeNull()
  },
)
