/*
 * Creates a sound clip, or edits and deletes the one passed as `clip`. `useRecordForm` holds the
 * entered values and calls `validate` and `save`, and a successful save leads back to the list. A
 * selected file enters the form at once, while its check runs separately and reports through
 * `fileError`. The upload feeds a progress bar and is tied to an abort controller that unmounting
 * triggers.
 */
import { Trash2 } from 'lucide-react'
import { useEffect, useMemo, useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { useNavigate } from 'react-router'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { showSuccessToast } from '@/core/announcements/toasts'
import { hasWavOrMp3Content, isWavOrMp3File, MAX_AUDIO_BYTES } from '@/core/formats/audio-files'
import { AppRoute } from '@/core/page/app-route'
import type { SoundClip, SoundClipFields } from '@/core/service/sound-clips'
import { formatDateTime } from '@/core/texts/moments'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { DetailRow, DetailRows } from '@/ui/card/detail-rows'
import type { RecordToDelete } from '@/ui/dialog/delete-dialog'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { FormPage } from '@/ui/form-page/form-page'
import { AudioFileField } from '../../audio/audio-file-field'
import { UploadProgressBar } from '../../audio/upload-progress'
import { DeleteSoundClipDialog } from '../delete-clip-dialog'
import { createSoundClip, updateSoundClip } from '../sound-clip-queries'
import { CurrentSoundClipAudio } from './current-audio'
import { SoundClipFeatureCodeField } from './feature-code-field'

interface SoundClipFormProps {
  pbxId: number
  /** Omitted to create a clip. */
  clip?: SoundClip
}

export function SoundClipForm({ pbxId, clip }: SoundClipFormProps) {
  const { t } = useTranslation()
  const navigate = useNavigate()
  const leave = () => navigate(AppRoute.SOUND_CLIPS)
  // Becomes part of translation keys such as `soundClips.edit.success`, so both groups need the
  // keys that are built with it.
  const kind = clip ? 'edit' : 'create'
  const [uploadedFraction, setUploadedFraction] = useState(0)
  const [fileError, setFileError] = useState<string>()
  // Holds the latest selection. `selectFile` reads it after an `await`, where a state variable
  // would still have the value from the render in which the function was created.
  const selectedFile = useRef<File>(undefined)
  const [toDelete, setToDelete] = useState<RecordToDelete>()
  // The memo keeps the same `saved` object while `clip` stays the same, although typing renders
  // the form again. `audio_file` starts as `undefined` even for an existing clip, because its
  // stored audio isn't a local file.
  const form = useRecordForm<SoundClipFields>({
    saved: useMemo(
      () => ({ name: clip?.name ?? '', feature_code: clip?.feature_code ?? 0, audio_file: undefined }),
      [clip],
    ),
    // A name of spaces counts as missing. A failed file check takes precedence over the check for
    // a missing file, which applies only to new clips: an existing one can be saved without
    // selecting a file.
    validate: ({ name, audio_file }) => ({
      name: name.trim() ? undefined : t('soundClips.create.nameRequired'),
      audio_file: fileError ?? (clip || audio_file ? undefined : t('soundClips.create.audioFileRequired')),
    }),
    save,
    onSaved: leave,
  })
  const { values, isSaving } = form
  // Kept in a ref so that the cleanup below reaches the controller of the latest save, and so that
  // replacing it causes no render.
  const upload = useRef<AbortController>(undefined)
  // Leaving the page cancels the upload. The user has already confirmed that.
  useEffect(() => () => upload.current?.abort(), [])

  // Each save needs a new controller, since an aborted one can't be reset and would cancel the
  // next request immediately.
  function startUpload(): AbortController {
    upload.current = new AbortController()
    return upload.current
  }

  // Sends an edit as changed fields only, but a new clip in full. Resolving means success to the
  // form, which then runs `onSaved`.
  async function save(enteredValues: SoundClipFields, changes: Partial<SoundClipFields>): Promise<void> {
    const name = enteredValues.name.trim()
    const { signal } = startUpload()
    const options = {
      signal,
      // The total may be unknown, and the fraction then stays at 0 instead of becoming `NaN`. With
      // 512000 of 2048000 bytes sent, it is 0.25.
      onUploadProgress: ({ loaded, total }: { loaded: number; total?: number | undefined }) =>
        setUploadedFraction(total ? loaded / total : 0),
    }
    // Resets the bar, which would otherwise start at the fraction that a failed earlier attempt
    // had reached.
    setUploadedFraction(0)
    try {
      // The trimmed name replaces the entered one only if the name is among the changes. Changing
      // it to " Lobby " sends "Lobby", while changing only the code adds no name to the request.
      if (clip) await updateSoundClip(pbxId, clip.id, { ...changes, ...(changes.name && { name }) }, options)
      else await createSoundClip(pbxId, { ...enteredValues, name }, options)
      showSuccessToast({ message: t(`soundClips.${kind}.success`) })
    } catch (failure) {
      // Leaving the page aborts the signal, and the cancelled upload then isn't announced as an
      // error.
      if (!signal.aborted) showApiErrorToast(failure, { title: t(`soundClips.${kind}.error`) })
      // Rethrown so that the form doesn't take the failure for a success and leave the page with
      // the entries unsaved.
      throw failure
    }
  }

  async function selectFile(file: File | undefined): Promise<void> {
    selectedFile.current = file
    setFileError(undefined)
    // The file is part of the form at once, because the user may save before its content has been read.
    form.change({ audio_file: file })
    // Without a file there is nothing to check, so clearing the selection also leaves no error
    // behind. If file B is selected while A is still being checked, the result for A is dropped.
    const error = file && (await validateFile(file))
    // The user may have selected another file during the check.
    if (selectedFile.current === file) setFileError(error)
  }

  // Resolves to the message for the first failed check, or to `undefined` for an acceptable file.
  async function validateFile(file: File): Promise<string | undefined> {
    // The content is read only if the first check accepts the file. A file of exactly
    // `MAX_AUDIO_BYTES` still passes the size check below.
    if (!isWavOrMp3File(file) || !(await hasWavOrMp3Content(file))) return t('soundClips.upload.invalidType')
    return file.size > MAX_AUDIO_BYTES ? t('soundClips.upload.tooLarge') : undefined
  }

  return (
    <>
      <FormPage
        form={form}
        title={t(`soundClips.${kind}.title`)}
        actions={
          clip && (
            <VantriButton
              variant={ButtonVariant.Destructive_200}
              leftIcon={Trash2}
              disabled={isSaving}
              onClick={event => setToDelete({ id: clip.id, name: clip.name, button: event.currentTarget })}
            >
              {t('soundClips.edit.deleteButton')}
            </VantriButton>
          )
        }
        saveLabel={t(
          clip
            ? `soundClips.edit.${isSaving ? 'saving' : 'submit'}`
            : `soundClips.create.${isSaving ? 'creating' : 'submit'}`,
        )}
        backLabel={t('soundClips.edit.backToList')}
        cancelLabel={t(`soundClips.${kind}.cancel`)}
        onCancel={leave}
      >
        <FormField label={t('soundClips.edit.nameLabel')} error={form.getError('name')} required>
          <VantriInput
            placeholder={t('soundClips.edit.namePlaceholder')}
            value={values.name}
            onChange={event => form.change({ name: event.currentTarget.value })}
          />
        </FormField>
        <SoundClipFeatureCodeField
          pbxId={pbxId}
          editedClipId={clip?.id}
          value={values.feature_code}
          error={form.getError('feature_code')}
          onChange={feature_code => form.change({ feature_code })}
        />
        {clip && <CurrentSoundClipAudio pbxId={pbxId} clip={clip} />}
        <AudioFileField
          label={t(`soundClips.${kind}.audioFileLabel`)}
          required={!clip}
          file={values.audio_file}
          placeholder={t(`soundClips.${kind}.audioFilePlaceholder`)}
          error={fileError ?? form.getError('audio_file')}
          isDisabled={isSaving}
          onChange={file => void selectFile(file)}
        />
        {isSaving && values.audio_file && <UploadProgressBar fraction={uploadedFraction} />}
        {clip && (
          <DetailRows>
            <DetailRow label={t('soundClips.edit.createdLabel')}>{formatDateTime(clip.created_at)}</DetailRow>
            <DetailRow label={t('soundClips.edit.updatedLabel')}>{formatDateTime(clip.updated_at)}</DetailRow>
          </DetailRows>
        )}
      </FormPage>
      <DeleteSoundClipDialog
        clip={toDelete}
        onDeleted={() => {
          // Discards the changes, so that no dialog asks about them when the page closes.
          form.discardChanges()
          leave()
        }}
        onClose={() => setToDelete(undefined)}
      />
    </>
  )
}
