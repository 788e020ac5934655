import '@/core/texts/all-texts'
import { useEffect } from 'react'
import { setUpdateCheckResultDuration } from '@/core/updates/update-watch'
import { UpdateCheckButton } from '@/ui/desktop-app/update-check-button'

const NEWS_MS = 2_000

export function SignInUpdateCheckButton() {
  useEffect(() => setUpdateCheckResultDuration(NEWS_MS), [])
  return <UpdateCheckButton variant="icon" />
}
