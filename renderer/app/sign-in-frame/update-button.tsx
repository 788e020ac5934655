import '@/core/texts/all-texts'
import { useEffect } from 'react'
import { showNewsFor } from '@/core/updates/update-watch'
import { UpdateCheckButton } from '@/ui/desktop-app/update-check-button'

const NEWS_MS = 2_000

export function UpdateButton() {
  useEffect(() => showNewsFor(NEWS_MS), [])
  return <UpdateCheckButton variant="icon" />
}
