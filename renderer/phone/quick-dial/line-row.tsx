/*
 * Renders one tracked extension of the quick dial list. Its presence is looked up by `uuid` and
 * gives both the dot and the status text, while `number` fills the badge and is what gets called
 * or transferred to.
 */
import { useTranslation } from 'react-i18next'
import { useLineOrLotPresence } from '@/telephony/phone/use-line-or-lot-presence'
import { ExtensionBadge, ExtensionBadgeVariant } from '@/ui/badge/extension-badge'
import { getPresenceLabel, PresenceTargetKind } from '../call-controls/presence-label'
import { useStartCall } from '../out-of-call/use-start-call'
import { QuickDialCallButtons } from './call-actions'
import { PresenceMark } from './presence-mark'
import { QuickDialRow } from './quick-dial-row'

export interface StoredTrackedLine {
  id: number
  name: string
  number?: string
  uuid?: string
}

/** Shows a colleague's presence and call buttons. */
export function LineRow({ line: { name: givenName, number = '', uuid = '' } }: { line: StoredTrackedLine }) {
  const { t } = useTranslation()
  const presence = useLineOrLotPresence(uuid)
  const startCall = useStartCall()
  // An empty name gives way to the number too, which `??` would not do. With the name '' and the
  // number '1003', the row and its buttons get '1003' as the name.
  const name = givenName || number
  const status = getPresenceLabel(t, presence, PresenceTargetKind.Extension)
  return (
    <QuickDialRow
      mark={<PresenceMark presence={presence} />}
      badge={<ExtensionBadge size="sm" variant={ExtensionBadgeVariant.LightGray} extension={number} />}
      name={name}
      detail={status}
    >
      <QuickDialCallButtons {...{ name, status }} transferTarget={number} onCall={() => startCall(number)} />
    </QuickDialRow>
  )
}
