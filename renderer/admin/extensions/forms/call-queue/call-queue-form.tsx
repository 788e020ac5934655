import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import { omitFields } from '@/core/formats/omit-fields'
import { changeRecord } from '@/core/records/changes'
import { isPlayablePlaylist, playlistsQuery } from '@/core/records/playlists'
import { ExtensionType } from '@/core/service/extension-records'
import { getApiFamilies } from '@/core/session/use-api'
import { DetailSection } from '@/ui/card/detail-section'
import { IntegerField, SelectField, SwitchField } from '@/ui/fields/form-fields'
import { isSelectedPlaylistUnplayable, PlaylistField, SoundClipField } from '../../sound-fields'
import { BasicExtensionFields } from '../basic-fields'
import { ExtensionFormLayout } from '../extension-form-layout'
import styles from '../extension-forms.module.css'
import { getExtensionFormDefinition } from '../form-definitions'
import { ExtensionMembersSection, filterExistingLineIds } from '../members-section'
import { useExtensionForm } from '../use-extension-form'
import { useProposedExtensionNumber } from '../use-proposed-number'
import { QueueExitDestinationField } from './destination-field'
import { type CallQueueDetails, toCallQueueBody, toCallQueueFormValues } from './queue-values'

const KIND = getExtensionFormDefinition('call-queue')

const STRATEGIES = [
  { value: 'ring-all', content: 'extensions.edit.callQueue.strategyRingAll' },
  { value: 'round-robin', content: 'extensions.edit.callQueue.strategyRoundRobin' },
  { value: 'longest-idle-agent', content: 'extensions.edit.callQueue.strategyLongestIdle' },
  { value: 'random', content: 'extensions.edit.callQueue.strategyRandom' },
  { value: 'agent-with-least-talk-time', content: 'extensions.edit.callQueue.strategyLeastTalkTime' },
  { value: 'agent-with-fewest-calls', content: 'extensions.edit.callQueue.strategyFewestCalls' },
] as const

const LIMITS = [
  { name: 'max_no_answer', label: 'extensions.edit.callQueue.maxNoAnswer' },
  { name: 'busy_delay_time', label: 'extensions.edit.callQueue.busyDelayTime' },
  { name: 'reject_delay_time', label: 'extensions.edit.callQueue.rejectDelayTime' },
  { name: 'wrap_up_time', label: 'extensions.edit.callQueue.wrapUpTime' },
  { name: 'no_answer_delay_time', label: 'extensions.edit.callQueue.noAnswerDelayTime' },
  { name: 'max_ring_duration', label: 'extensions.edit.callQueue.maxRingDuration' },
  { name: 'queue_max_callers', label: 'extensions.edit.callQueue.maxCallersInQueue' },
  { name: 'max_wait_time', label: 'extensions.edit.callQueue.maxWaitTime' },
] as const

/** The form for a call queue. `extension` is `undefined` for a new one. */
export function CallQueueForm({
  pbxId,
  extension,
}: {
  pbxId: number
  extension: CallQueueDetails | undefined
}) {
  const { t } = useTranslation()
  const playlists = useQuery(playlistsQuery(pbxId))
  const playlistId =
    playlists.data?.find(playlist => playlist.is_default && isPlayablePlaylist(playlist))?.id ?? null
  const number = useProposedExtensionNumber(pbxId, KIND, !extension)
  const name = t(KIND.label)
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    toFormValues: stored => toCallQueueFormValues(stored, { name, number, playlistId }),
    check: ({ playlist_id: id }) => [
      id !== (extension?.playlist_id ?? null) &&
        isSelectedPlaylistUnplayable(playlists.data, id) && {
          field: 'playlist_id',
          text: t('systemSettings.defaults.playlistEmptyError'),
        },
    ],
    create: values => {
      const queue = { ...toCallQueueBody(values, []), type: ExtensionType.CallQueue }
      return changeRecord('extension', getApiFamilies().extensions.createCallQueue(pbxId, queue))
    },
    update: async (id, values, { current, deletedFields }) => {
      const members = await filterExistingLineIds(pbxId, current?.call_queue_members ?? [])
      const changes = toCallQueueBody(values, members)
      const queue = omitFields(changes, deletedFields)
      return changeRecord('extension', getApiFamilies().extensions.updateCallQueue(pbxId, id, queue))
    },
  })
  const hasAnnouncements = form.values.periodic_announcements_enable
  return (
    <ExtensionFormLayout
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(`extensions.edit.callQueue.${extension ? 'updateButton' : 'newButton'}`)}
    >
      <DetailSection title={t(KIND.label)}>
        <BasicExtensionFields form={form} />
      </DetailSection>
      <DetailSection title={t('extensions.edit.callQueue.queueSettings')}>
        <div className={styles.fields}>
          <SelectField
            form={form}
            name="ring_strategy"
            label={t('extensions.edit.callQueue.ringStrategy')}
            items={STRATEGIES}
          />
          <SoundClipField
            form={form}
            name="pre_call_announcement"
            pbxId={pbxId}
            label={t('extensions.edit.callQueue.preCallAnnouncement')}
            noneLabel={t('extensions.common.none')}
          />
          <PlaylistField
            form={form}
            name="playlist_id"
            pbxId={pbxId}
            label={t('extensions.edit.holdMusic')}
            placeholder={t('extensions.edit.conferenceRoom.selectHoldMusic')}
          />
          {LIMITS.map(({ name: limit, label }) => (
            <IntegerField key={limit} form={form} name={limit} label={t(label)} />
          ))}
          <QueueExitDestinationField
            form={form}
            name="queue_timeout_destination"
            pbxId={pbxId}
            queueId={extension?.id}
            label={t('extensions.edit.callQueue.timeoutDestination')}
          />
          <QueueExitDestinationField
            form={form}
            name="queue_escape_destination"
            pbxId={pbxId}
            queueId={extension?.id}
            label={t('extensions.edit.callQueue.escapeDestination')}
          />
        </div>
        <SwitchField
          form={form}
          name="periodic_announcements_enable"
          label={t('extensions.edit.callQueue.periodicAnnouncements')}
        />
        {hasAnnouncements && (
          <div className={styles.fields}>
            <IntegerField
              form={form}
              name="position_announcement_frequency"
              label={t('extensions.edit.callQueue.positionAnnouncementFrequency')}
            />
            <SoundClipField
              form={form}
              name="periodic_announcement_message"
              pbxId={pbxId}
              label={t('extensions.edit.callQueue.positionAnnouncementMessage')}
              noneLabel={t('extensions.edit.callQueue.queuePosition')}
            />
          </div>
        )}
      </DetailSection>
      {extension && (
        <ExtensionMembersSection
          form={form}
          name="call_queue_members"
          stored={extension.call_queue_members}
          pbxId={pbxId}
          title={t('extensions.edit.members')}
          noun={t('extensions.edit.callQueue.agentsNoun')}
        />
      )}
    </ExtensionFormLayout>
  )
}
