import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'
import { callListAtom } from '@/telephony/calls/call-list'

/** The time after which the service has stored a change of a call. */
const SERVICE_UPDATE_DELAY_MS = 1_000

/** Calls `onChange` shortly after a call of this user has started, was answered or has ended. */
export function useOwnCallChangeListener(onChange: () => void): void {
  const notifyLater = useDebouncedCallback(onChange, SERVICE_UPDATE_DELAY_MS)
  useEffect(() => getDefaultStore().sub(callListAtom, notifyLater), [notifyLater])
}
