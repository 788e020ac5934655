// Fields of a node that select one of the PBX's records.
import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { allExtensionsQuery, useDeletedExtensionIds } from '@/core/records/extensions'
import { soundClipsQuery } from '@/core/records/sound-clips'
import { ExtensionType } from '@/core/service/extension-records'
import { FormField } from '@/ui/fields/form-field'
import { someTextMatchesSearch } from '@/ui/menu/menu-row'
import { QueryContent, type QueryContentProps } from '@/ui/placeholder/query-content'
import { Combobox } from '@/ui/select/combobox'
import { useFlowEditorContext } from './flow-editor-context'

interface PickerOption {
  id: string
  label: string
}

interface NodeSelectFieldProps {
  label: string
  placeholder: string
  value: string | null
  /** The query that loads the options. */
  options: QueryContentProps<PickerOption[]>['query']
  emptyMessage?: string
  error?: string | undefined
  required?: boolean
  /** The label of the option that clears the selection. Defaults to the placeholder. */
  noneLabel?: string
  onSelect: (id: string | null) => void
}

const NONE = 'none'

/** Shows the stored value even if the list no longer contains it. */
export function NodeSelectField({
  label,
  placeholder,
  value,
  options,
  emptyMessage,
  error,
  required = false,
  noneLabel = placeholder,
  onSelect,
}: NodeSelectFieldProps) {
  const { t } = useTranslation()
  const { data, error: failure, refetch } = options
  const combobox = (
    <Combobox
      placeholder={placeholder}
      selectedText={value === null ? '' : (data?.find(({ id }) => id === value)?.label ?? `#${value}`)}
      findRows={search =>
        (data ?? [])
          .filter(option => someTextMatchesSearch(search, option.label))
          .map(({ id, label: content }) => ({ key: id, content, isSelected: id === value }))
      }
      noneRow={{ key: NONE, content: noneLabel, isSelected: value === null }}
      emptyMessage={
        data
          ? (emptyMessage ?? t('phoneNumbers.create.noStateProvinceMatches'))
          : t('extensions.common.loading')
      }
      inputProps={{ onFocus: () => failure && refetch() }}
      onSelect={key => onSelect(key === NONE ? null : key)}
    />
  )
  return (
    <FormField label={label} error={error} required={required}>
      <QueryContent query={options} layout="alert" loading={combobox}>
        {() => combobox}
      </QueryContent>
    </FormField>
  )
}

const LINES = [ExtensionType.Line, ExtensionType.RingGroup]

/** The types of extensions that each field offers. */
const EXTENSION_TYPES = {
  line: LINES,
  voicemail: [ExtensionType.Line, ExtensionType.SharedVoicemail],
  queue: [ExtensionType.CallQueue],
  conferenceRoom: [ExtensionType.ConferenceRoom],
  fax: [ExtensionType.VirtualFax],
  switchboard: [ExtensionType.Switchboard],
} as const satisfies Record<string, readonly string[]>

interface ExtensionPickerProps extends Omit<NodeSelectFieldProps, 'options'> {
  kind: keyof typeof EXTENSION_TYPES
}

export function ExtensionPicker({ kind, ...picker }: ExtensionPickerProps) {
  const { t } = useTranslation()
  const { pbxId } = useFlowEditorContext()
  const deletedIds = useDeletedExtensionIds(pbxId, picker.value === null ? [] : [Number(picker.value)])
  const error = deletedIds.size > 0 ? t('switchboard.core.extensionDeleted') : picker.error
  return <NodeSelectField {...picker} error={error} options={useNodeExtensionOptions(kind)} />
}

export function useNodeExtensionOptions(kind: keyof typeof EXTENSION_TYPES) {
  const { t } = useTranslation()
  const types: readonly string[] = EXTENSION_TYPES[kind]
  return useQuery({
    ...allExtensionsQuery(useFlowEditorContext().pbxId),
    select: extensions =>
      extensions
        .filter(({ type }) => types.includes(type))
        .map(({ id, number, name }) => ({
          id: String(id),
          label: `${number} - ${name || t('switchboard.core.unnamed')}`,
        })),
  })
}

/** Selects a sound clip. The document stores its UUID beside the id. */
export function SoundClipPicker({
  value,
  onSelect,
}: {
  value: string | null
  onSelect: (clip: { soundClipId: string | null; soundClipUuid: string | null }) => void
}) {
  const { t } = useTranslation()
  const clips = useQuery(soundClipsQuery(useFlowEditorContext().pbxId))
  return (
    <NodeSelectField
      label={t('switchboard.core.soundClipLabel')}
      placeholder={t('switchboard.core.selectSoundClip')}
      value={value}
      options={{ ...clips, data: clips.data?.map(({ id, name }) => ({ id: String(id), label: name })) }}
      onSelect={soundClipId => {
        const clip = clips.data?.find(({ id }) => String(id) === soundClipId)
        onSelect({ soundClipId, soundClipUuid: clip?.uuid ?? null })
      }}
    />
  )
}
