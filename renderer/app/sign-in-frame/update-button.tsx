/*
 * Shows the update check as an icon, and sets the duration of its result to two seconds when it
 * appears.
 */
import '@/core/texts/all-texts'
import { useEffect } from 'react'
import { setUpdateCheckResultDuration } from '@/core/updates/update-watch'
import { UpdateCheckButton } from '@/ui/desktop-app/update-check-button'

const RESULT_DURATION_MS = 2_000

export function SignInUpdateCheckButton() {
  useEffect(() => setUpdateCheckResultDuration(RESULT_DURATION_MS), [])
  return <UpdateCheckButton variant="icon" />
}
