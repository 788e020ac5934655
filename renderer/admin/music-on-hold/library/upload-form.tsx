/*
 * Uploads a WAV or MP3 file under a name as a new track of the library. A selected file is checked
 * before it enters the form's values. Submitting validates the name and the file and then runs the
 * upload, which feeds the progress bar and tells the parent when it starts and ends. Success
 * closes the form, while a failure shows a toast and is passed on to the form.
 */
import { useRef, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { showApiErrorToast } from '@/core/announcements/api-error-toast'
import { hasWavOrMp3Content, isWavOrMp3File, MAX_AUDIO_BYTES } from '@/core/formats/audio-files'
import { FileSizeLimit } from '@/core/formats/files'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { UnsavedChangesGuard } from '@/ui/dialog/unsaved-changes-dialog'
import { FormField } from '@/ui/fields/form-field'
import { useRecordForm } from '@/ui/fields/record-form'
import { VantriInput } from '@/ui/fields/vantri-input'
import { AudioFileField } from '../../audio/audio-file-field'
import { UploadProgressBar } from '../../audio/upload-progress'
import { uploadTrackToLibrary } from '../hold-music-queries'
import styles from './upload-form.module.css'

interface NewTrack {
  /** `undefined` until the user types a name. The file's name is used until then. */
  typedName: string | undefined
  file: File | undefined
}

interface UploadFormProps {
  pbxId: number
  /** Reports whether an upload is running. The dialog can't be closed during an upload. */
  onBusyChange: (isBusy: boolean) => void
  onClose: () => void
}

const MAX_NAME_LENGTH = 255
const EMPTY_VALUES: NewTrack = { typedName: undefined, file: undefined }

export function AudioTrackUploadForm({ pbxId, onBusyChange, onClose }: UploadFormProps) {
  const { t } = useTranslation()
  const [uploadedFraction, setUploadedFraction] = useState(0)
  // The problem of a rejected file, which never enters the form's values. It's shown in preference
  // to the form's own error for the field.
  const [fileError, setFileError] = useState<string>()
  // The latest selection, even while it's still being checked. A ref shows the current value after
  // an `await`, where a state variable would still have the value of an earlier render.
  const selectedFile = useRef<File>(undefined)
  const form = useRecordForm({
    saved: EMPTY_VALUES,
    // Checks the name that would be sent. A file `piano.mp3` is enough without typing, but a name
    // of spaces or a cleared name is rejected.
    validate: values => ({
      typedName: getName(values).trim() ? undefined : t('musicOnHold.audioTracks.nameRequired'),
      file: values.file ? undefined : t('musicOnHold.audioTracks.audioFileRequired'),
    }),
    save: upload,
    onSaved: onClose,
  })
  const { values, isSaving } = form

  async function upload({ file, ...rest }: NewTrack): Promise<void> {
    // Validation already demands a file, but the type still allows `undefined`.
    if (!file) return
    const track = { name: getName({ file, ...rest }).trim(), file }
    // A second attempt starts with an empty bar instead of the progress of the failed one.
    setUploadedFraction(0)
    onBusyChange(true)
    try {
      await uploadTrackToLibrary(pbxId, track, {
        // The size of the file stands in if the event has no total. With 3 of 12 million bytes
        // loaded, the bar gets 0.25.
        onUploadProgress: ({ loaded, total = file.size }) => setUploadedFraction(loaded / total),
      })
    } catch (failure) {
      showApiErrorToast(failure, { title: t('musicOnHold.audioTracks.uploadFailed') })
      // Without this, the promise would resolve and the form would take the failed upload for a
      // saved one.
      throw failure
    } finally {
      // Runs after success and failure alike, otherwise the dialog would stay blocked after an
      // error.
      onBusyChange(false)
    }
  }

  /** Keeps the previously selected file if the new one has a problem. */
  async function selectFile(file: File | undefined): Promise<void> {
    // Set before the check starts, so that a later selection outdates an earlier one. If B is
    // selected while A is being checked, the result for A is dropped, whichever check ends first.
    selectedFile.current = file
    const error = file && (await validateFile(file))
    // The user may have selected another file during the check.
    if (selectedFile.current !== file) return
    setFileError(error)
    // Without a file there is no error either, so clearing the selection removes the file from the
    // form.
    if (!error) form.change({ file })
  }

  async function validateFile(file: File): Promise<string | undefined> {
    // The content is read only if the first check passes.
    if (!isWavOrMp3File(file) || !(await hasWavOrMp3Content(file)))
      return t('musicOnHold.audioTracks.fileTypeInvalid')
    // The limit is inclusive: a file of exactly this size is accepted.
    if (file.size <= MAX_AUDIO_BYTES) return undefined
    const size = (file.size / FileSizeLimit.BytesOfMega).toFixed(1)
    return t('musicOnHold.audioTracks.fileSizeExceeded', { size })
  }

  return (
    <form id={form.id} className={styles.form} noValidate onSubmit={form.submit}>
      <AudioFileField
        label={t('soundClips.create.audioFileLabel')}
        required
        file={values.file}
        placeholder={t('musicOnHold.audioTracks.dropzonePlaceholder')}
        error={fileError ?? form.getError('file')}
        isDisabled={isSaving}
        onChange={file => void selectFile(file)}
      />
      <FormField label={t('musicOnHold.audioTracks.nameLabel')} error={form.getError('typedName')} required>
        <VantriInput
          maxLength={MAX_NAME_LENGTH}
          placeholder={t('musicOnHold.audioTracks.namePlaceholder')}
          value={getName(values)}
          onChange={event => form.change({ typedName: event.currentTarget.value })}
        />
      </FormField>
      <footer className={styles.footer}>
        {isSaving && <UploadProgressBar fraction={uploadedFraction} />}
        <VantriButton size="sm" variant={ButtonVariant.Default_100} disabled={isSaving} onClick={onClose}>
          {t('musicOnHold.audioTracks.cancel')}
        </VantriButton>
        <VantriButton size="sm" type="submit" isLoading={isSaving}>
          {t(`musicOnHold.audioTracks.${isSaving ? 'uploading' : 'uploadSubmit'}`)}
        </VantriButton>
      </footer>
      {form.hasChanges && <UnsavedChangesGuard />}
    </form>
  )
}

/** Returns the typed name, or the file's name without its extension. */
function getName({ typedName, file }: NewTrack): string {
  // `??` keeps a name that the user has cleared empty, where `||` would bring back the file's
  // name. Only the last extension is removed: `piano.v2.mp3` gives `piano.v2`.
  return typedName ?? file?.name.replace(/\.[^./\\]+$/, '') ?? ''
}
