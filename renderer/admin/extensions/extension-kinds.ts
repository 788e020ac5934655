// The kinds of extensions: how each is called, and where its list and its form stand.
import type { ParseKeys } from 'i18next'
import { ExtensionType } from '@/core/service/extension-records'
import { appI18n } from '@/core/texts/app-i18n'

/** As `?view=` names the lists. */
export type ExtensionView = 'all' | (typeof EXTENSION_KINDS)[number]['view']
/** As the address of a form names its kind. */
export type ExtensionSlug = (typeof EXTENSION_KINDS)[number]['slug']

/** In the order in which they are offered. Switchboards are drawn in an editor of their own. */
export const EXTENSION_KINDS = [
  {
    type: ExtensionType.Line,
    slug: 'line',
    view: 'lines',
    label: 'extensions.types.line',
    listLabel: 'extensions.viewModes.lines',
    addLabel: 'extensions.createOptions.addLine',
  },
  {
    type: ExtensionType.RingGroup,
    slug: 'ring-group',
    view: 'ring-groups',
    label: 'extensions.types.ringGroup',
    listLabel: 'extensions.viewModes.ringGroups',
    addLabel: 'extensions.createOptions.addRingGroup',
  },
  {
    type: ExtensionType.CallQueue,
    slug: 'call-queue',
    view: 'call-queues',
    label: 'extensions.types.callQueue',
    listLabel: 'extensions.viewModes.callQueues',
    addLabel: 'extensions.createOptions.addCallQueue',
  },
  {
    type: ExtensionType.ConferenceRoom,
    slug: 'conference-room',
    view: 'conference-rooms',
    label: 'extensions.types.conferenceRoom',
    listLabel: 'extensions.viewModes.conferenceRooms',
    addLabel: 'extensions.createOptions.addConferenceRoom',
  },
  {
    type: ExtensionType.VirtualFax,
    slug: 'virtual-fax',
    view: 'virtual-fax',
    label: 'extensions.types.virtualFax',
    listLabel: 'extensions.viewModes.virtualFax',
    addLabel: 'extensions.createOptions.addVirtualFax',
  },
  {
    type: ExtensionType.SharedVoicemail,
    slug: 'shared-voicemail',
    view: 'shared-voicemail',
    label: 'extensions.types.sharedVoicemail',
    listLabel: 'extensions.viewModes.sharedVoicemail',
    addLabel: 'extensions.createOptions.addSharedVoicemail',
  },
] as const satisfies {
  type: ExtensionType
  slug: string
  view: string
  label: ParseKeys
  listLabel: ParseKeys
  addLabel: ParseKeys
}[]

const KNOWN_TYPES: readonly string[] = Object.values(ExtensionType)

/** The service has some of its own, which nobody manages. */
export function isKnownType(type: string): boolean {
  return KNOWN_TYPES.includes(type)
}

/** What nobody here knows is shown by the service's own name. */
export function labelExtensionType(type: string): string {
  if (type === ExtensionType.Switchboard) return appI18n.t('extensions.types.switchboard')
  const kind = EXTENSION_KINDS.find(known => known.type === type)
  return kind ? appI18n.t(kind.label) : type
}

/** */
export function getListPath(view: ExtensionView): string {
  return `/admin/extensions?view=${view}`
}

/** Where an extension is changed, or a new one is made. */
export function getFormPath(type: string, id: number | 'new'): string {
  if (type === ExtensionType.Switchboard) return `/admin/switchboards/${id}`
  const slug = EXTENSION_KINDS.find(known => known.type === type)?.slug ?? 'line'
  return `/admin/extensions/${slug}/${id}`
}
