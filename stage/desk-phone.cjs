// Replaces the vendor's module, and simulates one device. The device writes the commands that it receives to the file
// `told`, and reads the buttons that are pressed from the file `pressed`. The application key is the folder of both
// files.
const { appendFileSync, existsSync, readFileSync } = require('node:fs')
const { join } = require('node:path')

const POLL_INTERVAL_MS = 50

exports.HidWorkState = { STD_HID: 0 }
exports.CallReturn = { CALL_RETRUN_OPERATION_NOT_SUPPORT: 1 }

exports.initSdk = async folder => {
  const listeners = new Map()
  const device = new Proxy(
    {
      RegEvent: (name, listener) => void listeners.set(name, listener),
    },
    {
      get: (own, name) =>
        own[name] ??
        (async (...values) => appendFileSync(join(folder, 'told'), `${JSON.stringify([name, ...values])}\n`)),
    },
  )
  let read = 0
  const readButtons = () => {
    const file = join(folder, 'pressed')
    const lines = existsSync(file) ? readFileSync(file, 'utf8').split('\n').slice(0, -1) : []
    for (const line of lines.slice(read)) {
      const [event, ...values] = JSON.parse(line)
      listeners.get(event)?.(...values)
    }
    read = lines.length
  }
  const timer = setInterval(readButtons, POLL_INTERVAL_MS)
  return {
    getSDKVersionAsync: async () => 'stand-in',
    RegEvent: (_name, attach) => void setTimeout(attach, 0, device),
    disposeAsync: async () => clearInterval(timer),
  }
}
