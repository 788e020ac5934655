import { useState } from 'react'
import { useUserSession } from '@/core/session/use-user-session'
import { useModalState } from '@/ui/dialog/modal-state'
import { NewFaxDialog } from './new-fax/new-fax-dialog'

/** Sends documents as a fax. The form is reset whenever it opens and when the PBX changes. */
export function NewFaxModal() {
  const { open, number } = useModalState('faxModal')
  const pbxId = useUserSession(session => session.pbxId)
  const [opening, setOpening] = useState({ isOpen: open, count: 0 })
  if (open !== opening.isOpen) setOpening({ isOpen: open, count: opening.count + Number(open) })
  if (pbxId === undefined) return null
  return <NewFaxDialog key={`${pbxId} ${opening.count}`} pbxId={pbxId} open={open} number={number} />
}
