import type { TFunction } from 'i18next'
import { PresenceState } from '@/telephony/sip/presence'

export const PresenceTargetKind = { Extension: 'extension', Parking: 'parking' } as const
export type PresenceTargetKind = (typeof PresenceTargetKind)[keyof typeof PresenceTargetKind]

export function getPresenceLabel(
  t: TFunction,
  presence: PresenceState | undefined,
  kind: PresenceTargetKind,
): string {
  switch (presence) {
    case PresenceState.Available:
      return t('quickDialListItem.presence.available')
    case PresenceState.Connecting:
      return t('quickDialListItem.presence.ringing')
    case PresenceState.Unavailable:
      return kind === PresenceTargetKind.Parking
        ? t('quickDialListItem.presence.occupied')
        : t('quickDialListItem.presence.busy')
    default:
      return t('quickDialListItem.presence.unknown')
  }
}
