import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { soundClipsQuery } from '@/core/records/sound-clips'
import { VoicemailGreetingType } from '../flow/flow'
import { type NodeComponentProps, useFlowEditorContext, useUpdateNodeSettings } from './flow-editor-context'
import { NodeFrame } from './node-frame'
import { ExtensionPicker, NodeSelectField } from './pickers'

/** The extension's own greetings, in the order of their numbers in the document. */
const OWN_GREETINGS = [
  'busy1',
  'unavailable2',
  'custom3',
  'custom4',
  'custom5',
  'custom6',
  'custom7',
  'custom8',
  'custom9',
] as const

export function LeaveVoicemailNode({ node }: NodeComponentProps<'leave_voicemail'>) {
  const { t } = useTranslation()
  const change = useUpdateNodeSettings(node)
  const clips = useQuery(soundClipsQuery(useFlowEditorContext().pbxId))
  const greetings = [
    {
      id: VoicemailGreetingType.DefinedByExtension,
      label: t('switchboard.core.voicemailOptions.definedByExtension'),
    },
    {
      id: VoicemailGreetingType.SystemGenerated,
      label: t('switchboard.core.voicemailOptions.systemGenerated'),
    },
    { id: VoicemailGreetingType.None, label: t('switchboard.core.voicemailOptions.noGreeting') },
    ...OWN_GREETINGS.map((key, index) => ({
      id: String(index + 1),
      label: t(`switchboard.core.voicemailOptions.${key}`),
    })),
    // The document can't distinguish clips with these ids from the extension's own greetings.
    ...(clips.data ?? [])
      .filter(({ id }) => id > OWN_GREETINGS.length)
      .map(({ id, name }) => ({ id: String(id), label: name })),
  ]
  return (
    <NodeFrame node={node}>
      <ExtensionPicker
        label={t('switchboard.core.extensionLabel')}
        placeholder={t('switchboard.core.selectExtension')}
        kind="voicemail"
        value={node.data.extensionId}
        error={node.data.validationErrors?.extension}
        onSelect={extensionId => change({ extensionId })}
      />
      <NodeSelectField
        label={t('switchboard.nodes.leaveVoicemail.message')}
        placeholder={t('switchboard.core.voicemailOptions.definedByExtension')}
        value={node.data.soundClipId}
        options={{ ...clips, data: greetings }}
        onSelect={selectedId =>
          change({ soundClipId: selectedId ?? VoicemailGreetingType.DefinedByExtension, soundClipUuid: null })
        }
      />
    </NodeFrame>
  )
}
