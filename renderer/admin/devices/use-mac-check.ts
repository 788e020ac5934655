import { useCallback, useRef, useState } from 'react'
import { getApiFamilies } from '@/core/session/use-api'
import { stripMacSeparators } from './mac-address'

interface MacCheckOptions {
  pbxId: number
  /** A phone may keep its own address. */
  deviceId?: number | undefined
  messages: { invalid: string; alreadyInUse: string }
}

const NOTHING = { error: undefined as string | undefined, isChecking: false }

/** Whether an address is one, and still free. Only the latest question counts. */
export function useMacCheck({ pbxId, deviceId, messages: { invalid, alreadyInUse } }: MacCheckOptions) {
  const [state, setState] = useState(NOTHING)
  const latest = useRef(0)

  const clear = useCallback(() => {
    latest.current++
    setState(NOTHING)
  }, [])

  /** Whether a phone may have it; no address at all passes here. */
  const check = useCallback(
    async (text: string): Promise<boolean> => {
      const question = ++latest.current
      const conclude = (error?: string) => {
        if (question === latest.current) setState({ error, isChecking: false })
        return error === undefined
      }
      const address = stripMacSeparators(text)
      if (!address) return conclude()
      if (!/^[\da-f]{12}$/i.test(address)) return conclude(invalid)
      setState({ error: undefined, isChecking: true })
      const answer = await getApiFamilies().devices.validateMac(pbxId, address, deviceId)
      // Nobody has answered: the service decides when the phone is saved.
      if (!answer.ok && answer.problem !== 'CLIENT_ERROR') return conclude()
      if (!answer.ok)
        return conclude(readText(answer.data, 'error') ?? readText(answer.data, 'message') ?? invalid)
      const { valid, error, message } = answer.data
      return conclude(valid || !error ? undefined : message || alreadyInUse)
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
