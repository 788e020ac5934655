// The kinds of extensions, with their labels and the addresses of their lists and forms.
import type { ParseKeys } from 'i18next'
import { ExtensionType } from '@/core/service/extension-records'
import { appI18n } from '@/core/texts/app-i18n'

/** The value of `?view=` in the address of a list. */
export type ExtensionListViewId = 'all' | (typeof EXTENSION_KINDS)[number]['view']
/** The kind of extension in the address of a form. */
export type ExtensionKindSlug = (typeof EXTENSION_KINDS)[number]['slug']

/** All kinds in the order of the menus, without switchboards, which have their own editor. */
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

/** Returns whether users can manage this type. The service also has internal types. */
export function isManageableExtensionType(type: string): boolean {
  return KNOWN_TYPES.includes(type)
}

/** Returns the label of a type, or the type itself if it is unknown. */
export function formatExtensionType(type: string): string {
  if (type === ExtensionType.Switchboard) return appI18n.t('extensions.types.switchboard')
  const kind = EXTENSION_KINDS.find(entry => entry.type === type)
  return kind ? appI18n.t(kind.label) : type
}

export function getExtensionListPath(view: ExtensionListViewId): string {
  return `/admin/extensions?view=${view}`
}

/** Returns the address of the form for an existing or a new extension. */
export function getExtensionFormPath(type: string, id: number | 'new'): string {
  if (type === ExtensionType.Switchboard) return `/admin/switchboards/${id}`
  const slug = EXTENSION_KINDS.find(entry => entry.type === type)?.slug ?? 'line'
  return `/admin/extensions/${slug}/${id}`
}
