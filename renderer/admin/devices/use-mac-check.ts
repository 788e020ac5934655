import { useCallback, useRef, useState } from 'react'
import { getApiFamilies } from '@/core/session/use-api'
import { stripMacSeparators } from './mac-address'

interface MacCheckOptions {
  pbxId: number
  /** The id of the edited phone, which may keep its own address. */
  deviceId?: number | undefined
  messages: { invalid: string; alreadyInUse: string }
}

const IDLE_STATE = { error: undefined as string | undefined, isChecking: false }

/** Checks whether a MAC address is valid and available. Only the latest check sets the error. */
export function useMacAddressCheck({
  pbxId,
  deviceId,
  messages: { invalid, alreadyInUse },
}: MacCheckOptions) {
  const [state, setState] = useState(IDLE_STATE)
  const latestCheckId = useRef(0)

  const clear = useCallback(() => {
    latestCheckId.current++
    setState(IDLE_STATE)
  }, [])

  /** Resolves to whether a phone can have this address. An empty address is accepted. */
  const check = useCallback(
    async (text: string): Promise<boolean> => {
      const checkId = ++latestCheckId.current
      const finish = (error?: string) => {
        if (checkId === latestCheckId.current) setState({ error, isChecking: false })
        return error === undefined
      }
      const address = stripMacSeparators(text)
      if (!address) return finish()
      if (!/^[\da-f]{12}$/i.test(address)) return finish(invalid)
      setState({ error: undefined, isChecking: true })
      const response = await getApiFamilies().devices.validateMac(pbxId, address, deviceId)
      // If the service can't check the address now, it is accepted. It is checked again when the phone is saved.
      if (!response.ok && response.problem !== 'CLIENT_ERROR') return finish()
      if (!response.ok)
        return finish(readText(response.data, 'error') ?? readText(response.data, 'message') ?? invalid)
      const { valid, error, message } = response.data
      return finish(valid || !error ? undefined : message || alreadyInUse)
    },
    [pbxId, deviceId, invalid, alreadyInUse],
  )

  const setError = useCallback((error: string | undefined) => setState({ error, isChecking: false }), [])
  return { ...state, check, clear, setError }
}

function readText(body: unknown, name: string): string | undefined {
  const text: unknown = Reflect.get(Object(body), name)
  return typeof text === 'string' && text ? text : undefined
}
