import { getDefaultStore } from 'jotai'
import { useEffect } from 'react'
import { useDebouncedCallback } from '@/core/page/debounce'
import { callListAtom } from '@/telephony/calls/call-list'

/** The time after which the service has stored a change of a call. */
const WRITTEN_AFTER_MS = 1_000

/** Calls `onWritten` shortly after a call of this user has started, was answered or has ended. */
export function useOwnCallChanges(onWritten: () => void): void {
  const wait = useDebouncedCallback(onWritten, WRITTEN_AFTER_MS)
  useEffect(() => getDefaultStore().sub(callListAtom, wait), [wait])
}
