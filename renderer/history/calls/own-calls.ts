import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'
import { callListAtom } from '@/telephony/calls/call-list'

/** By then the service has written down what has become of a call. */
const WRITTEN_AFTER_MS = 1_000

/** Calls back a moment after a call of this user's phones has begun, was answered or is over. */
export function useOwnCallsWritten(onWritten: () => void): void {
  const wait = useDebouncedCallback(onWritten, WRITTEN_AFTER_MS)
  useEffect(() => getDefaultStore().sub(callListAtom, wait), [wait])
}
