/*
 * Edits or creates a conference room. A stored room, or a set of defaults with random PINs, is
 * turned into form values with booleans for the switches. The form checks these values and
 * converts them back to a request body with numeric flags, which both the create and the update
 * call use. The moderator switch steers the other fields: it decides which of them are shown and
 * changes their values along with its own.
 */
import { useQuery } from '@tanstack/react-query'
import { useState } from 'react'
import { useTranslation } from 'react-i18next'
import { omitFields } from '@/core/formats/omit-fields'
import { changeRecord } from '@/core/records/changes'
import { playlistsQuery } from '@/core/records/playlists'
import {
  type ConferenceRoomRequestBody,
  ExtensionType,
  toNumericFlag,
} from '@/core/service/extension-records'
import type { ExtensionDetailsOf } from '@/core/service/extensions'
import { getApiFamilies } from '@/core/session/use-api'
import { DetailSection } from '@/ui/card/detail-section'
import { SwitchField, TextField } from '@/ui/fields/form-fields'
import { isSelectedPlaylistUnplayable, PlaylistField, SoundClipField } from '../sound-fields'
import { BasicExtensionFields } from './basic-fields'
import {
  type BasicExtensionFormValues,
  toBasicExtensionBody,
  toBasicExtensionFormValues,
} from './basic-values'
import { ExtensionFormLayout } from './extension-form-layout'
import styles from './extension-forms.module.css'
import { getExtensionFormDefinition } from './form-definitions'
import { createRandomPin } from './random-pin'
import { useExtensionForm } from './use-extension-form'
import { useProposedExtensionNumber } from './use-proposed-number'

const KIND = getExtensionFormDefinition('conference-room')
/**
 * Exactly four digits. The pattern is used twice: to report a wrong PIN in a visible field, and to
 * decide whether a PIN is sent at all.
 */
const PIN = /^\d{4}$/

interface ConferenceRoomFormProps {
  pbxId: number
  /** The stored room, or `undefined` for a new one. */
  extension: ExtensionDetailsOf<typeof ExtensionType.ConferenceRoom> | undefined
}

export function ConferenceRoomForm({ pbxId, extension }: ConferenceRoomFormProps) {
  const { t } = useTranslation()
  const playlists = useQuery(playlistsQuery(pbxId))
  // The last argument is true only for a new room, since a stored one already has its number.
  const number = useProposedExtensionNumber(pbxId, KIND, !extension)
  const name = t(KIND.label)
  // The initializer runs once per mount, so the proposed PINs stay the same when the form renders
  // again. Without the state, each render would draw new ones. They are drawn for a stored room
  // too, but its form shows the stored PINs.
  const [pins] = useState(() => ({ moderator_pin: createRandomPin(), conference_pin: createRandomPin() }))
  const form = useExtensionForm({
    pbxId,
    kind: KIND,
    extension,
    toFormValues: stored => toValues(stored, { name, number, ...pins }),
    // Each entry is either false or an error for one field. A PIN is checked only while its switch
    // is on, because its field is hidden otherwise and the user couldn't correct it. A playlist
    // that can't be played is reported only if it differs from the stored one, so a room that
    // already uses such a playlist can still be saved after other edits. In a new room the stored
    // value counts as null, so each chosen playlist is checked.
    check: values => [
      values.moderator_required &&
        !PIN.test(values.moderator_pin) && {
          field: 'moderator_pin',
          text: t('extensions.edit.conferenceRoom.moderatorPinValidation'),
        },
      values.conference_pin_required &&
        !PIN.test(values.conference_pin) && {
          field: 'conference_pin',
          text: t('extensions.edit.conferenceRoom.conferencePinValidation'),
        },
      values.playlist === null && {
        field: 'playlist',
        text: t('extensions.edit.conferenceRoom.holdMusicRequired'),
      },
      values.playlist !== (extension?.playlist ?? null) &&
        isSelectedPlaylistUnplayable(playlists.data, values.playlist) && {
          field: 'playlist',
          text: t('systemSettings.defaults.playlistEmptyError'),
        },
    ],
    create: values =>
      changeRecord('extension', getApiFamilies().extensions.createConferenceRoom(pbxId, toChanges(values))),
    // The fields that the form reports as deleted are taken out after the conversion, so the
    // update doesn't mention them and their stored values aren't overwritten.
    update: (id, values, { deletedFields }) => {
      const room = omitFields(toChanges(values), deletedFields)
      return changeRecord('extension', getApiFamilies().extensions.updateConferenceRoom(pbxId, id, room))
    },
  })
  // While the moderator switch is on, the switch for the participants' PIN is locked. Turning the
  // moderator off unlocks it but leaves it on, and the field for the moderator's PIN disappears
  // with its value kept in the form.
  const { values } = form
  return (
    <ExtensionFormLayout
      kind={KIND}
      extension={extension}
      form={form}
      saveLabel={t(`extensions.edit.conferenceRoom.${extension ? 'updateButton' : 'createButton'}`)}
    >
      <DetailSection title={t(KIND.label)}>
        <BasicExtensionFields form={form} />
      </DetailSection>
      <DetailSection title={t('extensions.edit.options')}>
        <div className={styles.switches}>
          <SwitchField
            form={{
              ...form,
              // A room with a moderator always asks participants for their PIN. Only a moderator can unmute participants,
              // so they join unmuted if the room has none.
              change: ({ moderator_required = false }) =>
                form.change({
                  moderator_required,
                  ...(moderator_required
                    ? { conference_pin_required: true }
                    : { participants_join_muted: false }),
                }),
            }}
            name="moderator_required"
            label={t('extensions.edit.conferenceRoom.moderatorRequired')}
          />
          <SwitchField
            form={form}
            name="conference_pin_required"
            label={t('extensions.edit.conferenceRoom.userPinRequired')}
            disabled={values.moderator_required}
          />
          {values.moderator_required && (
            <SwitchField
              form={form}
              name="participants_join_muted"
              label={t('extensions.edit.conferenceRoom.defaultMuted')}
            />
          )}
          <SwitchField
            form={form}
            name="announce_new_participants"
            label={t('extensions.edit.conferenceRoom.announceNewParticipants')}
          />
        </div>
        <div className={styles.fields}>
          {values.moderator_required && (
            <TextField
              form={form}
              name="moderator_pin"
              label={t('extensions.edit.conferenceRoom.moderatorPin')}
              inputMode="numeric"
              maxLength={4}
              required
            />
          )}
          {values.conference_pin_required && (
            <TextField
              form={form}
              name="conference_pin"
              label={t('extensions.edit.conferenceRoom.conferencePin')}
              inputMode="numeric"
              maxLength={4}
              required
            />
          )}
          <SoundClipField
            form={form}
            name="pre_call_announcement"
            pbxId={pbxId}
            label={t('extensions.edit.conferenceRoom.conferenceGreeting')}
            noneLabel={t('extensions.common.none')}
          />
          <PlaylistField
            form={form}
            name="playlist"
            pbxId={pbxId}
            label={t('extensions.edit.holdMusic')}
            placeholder={t('extensions.edit.conferenceRoom.selectHoldMusic')}
            required
          />
        </div>
      </DetailSection>
    </ExtensionFormLayout>
  )
}

/**
 * The form's view of a room: flags are booleans and PINs are never null, so that switches and text
 * fields can use them directly. The two ids stay null until something is chosen.
 */
interface RoomValues extends BasicExtensionFormValues {
  moderator_required: boolean
  moderator_pin: string
  conference_pin_required: boolean
  conference_pin: string
  participants_join_muted: boolean
  announce_new_participants: boolean
  pre_call_announcement: number | null
  playlist: number | null
}

type Pins = Pick<RoomValues, 'moderator_pin' | 'conference_pin'>

/**
 * Written as numeric flags, like those of a stored room, so that the same conversion to booleans
 * serves both cases.
 */
const NEW_ROOM_SETTINGS = {
  moderator_required: 1,
  conference_pin_required: 1,
  announce_new_participants: 1,
} as const

function toValues(
  room: ConferenceRoomFormProps['extension'],
  defaults: Pick<BasicExtensionFormValues, 'name' | 'number'> & Pins,
): RoomValues {
  // The defaults replace a missing room as a whole and are not merged into a stored one. A stored
  // room without a PIN therefore shows an empty field, not a random PIN. A new room starts
  // unmuted, as its settings have no value for that flag.
  const settings: Partial<ConferenceRoomRequestBody> = room ?? { ...NEW_ROOM_SETTINGS, ...defaults }
  // Flags of 1 become true, while 0, null and undefined become false. A new room has no playlist
  // yet, so the check requires the user to choose one before saving.
  return {
    ...toBasicExtensionFormValues(room, defaults),
    moderator_required: Boolean(settings.moderator_required),
    moderator_pin: settings.moderator_pin ?? '',
    conference_pin_required: Boolean(settings.conference_pin_required),
    conference_pin: settings.conference_pin ?? '',
    participants_join_muted: Boolean(settings.participants_join_muted),
    announce_new_participants: Boolean(settings.announce_new_participants),
    pre_call_announcement: room?.pre_call_announcement ?? null,
    playlist: room?.playlist ?? null,
  }
}

/**
 * The PINs are separated from the other values so that spreading those can't put an invalid PIN
 * into the body. Each is added back only if it matches: '0427' is sent as text with its leading
 * zero, while '' or '12' leaves the key out, as spreading false adds nothing.
 */
function toChanges({ moderator_pin, conference_pin, ...values }: RoomValues): ConferenceRoomRequestBody {
  return {
    ...values,
    ...toBasicExtensionBody(values),
    type: ExtensionType.ConferenceRoom,
    moderator_required: toNumericFlag(values.moderator_required),
    conference_pin_required: toNumericFlag(values.conference_pin_required),
    participants_join_muted: toNumericFlag(values.participants_join_muted),
    announce_new_participants: toNumericFlag(values.announce_new_participants),
    // An invalid PIN belongs to a hidden field. It is not sent, so the room keeps its current one.
    ...(PIN.test(moderator_pin) && { moderator_pin }),
    ...(PIN.test(conference_pin) && { conference_pin }),
  }
}
