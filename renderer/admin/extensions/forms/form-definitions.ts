// Settings of the forms for each kind of extension.
import { EXTENSION_KINDS, type ExtensionKindSlug } from '../extension-kinds'

/** The proposed number of the first extension of each kind, and the part of its translation keys. */
const FORMS = {
  line: { firstNumber: 101, texts: 'line' },
  'ring-group': { firstNumber: 200, texts: 'ringGroup' },
  'call-queue': { firstNumber: 300, texts: 'callQueue' },
  'conference-room': { firstNumber: 400, texts: 'conferenceRoom' },
  'virtual-fax': { firstNumber: 500, texts: 'virtualFax' },
  'shared-voicemail': { firstNumber: 600, texts: 'sharedVoicemail' },
} as const satisfies Record<ExtensionKindSlug, { firstNumber: number; texts: string }>

/** A kind of extension: its type, labels and addresses, and the settings of its form. */
export type ExtensionFormDefinition = (typeof EXTENSION_FORM_DEFINITIONS)[number]

export const EXTENSION_FORM_DEFINITIONS = EXTENSION_KINDS.map(kind => ({ ...kind, ...FORMS[kind.slug] }))

export function getExtensionFormDefinition(slug: ExtensionKindSlug): ExtensionFormDefinition {
  const kind = EXTENSION_FORM_DEFINITIONS.find(entry => entry.slug === slug)
  if (!kind) throw new Error(`No form for ${slug}`)
  return kind
}
