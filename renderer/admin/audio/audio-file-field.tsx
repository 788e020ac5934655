import { Upload } from 'lucide-react'
import type { ComponentProps } from 'react'
import { useDropzone } from 'react-dropzone'
import { useTranslation } from 'react-i18next'
import { FileSizeLimit } from '@/core/formats/files'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import { FormField } from '@/ui/fields/form-field'
import { useFieldAttributes } from '@/ui/select/field-attributes'
import styles from './audio-file-field.module.css'

const ACCEPTED_TYPES = {
  'audio/wav': ['.wav'],
  'audio/x-wav': ['.wav'],
  'audio/mpeg': ['.mp3'],
}

interface AudioFileFieldProps extends Pick<ComponentProps<typeof FormField>, 'label' | 'error' | 'required'> {
  file: File | undefined
  /** Shown while no file is selected. */
  placeholder: string
  isDisabled: boolean
  /** Called with the selected file before any check, or with `undefined` when the user removes it. */
  onChange: (file: File | undefined) => void
}

/** A field for an audio file, which the user drops or selects. */
export function AudioFileField({ file, placeholder, isDisabled, onChange, ...field }: AudioFileFieldProps) {
  const { t } = useTranslation()
  const { getRootProps, getInputProps, isDragActive, open } = useDropzone({
    accept: ACCEPTED_TYPES,
    multiple: false,
    noClick: true,
    noKeyboard: true,
    disabled: isDisabled,
    // Rejected files are passed on too, because the form shows its own error for them.
    onDrop: (accepted, rejected) => {
      const selectedFile = accepted[0] ?? rejected[0]?.file
      if (selectedFile) onChange(selectedFile)
    },
  })
  return (
    <FormField {...field}>
      <div {...getRootProps()} className={styles.box} data-dragged={isDragActive || undefined}>
        <input {...getInputProps()} />
        <PickButton isDisabled={isDisabled} onClick={open}>
          {file ? (
            <>
              {file.name}
              <small>{(file.size / FileSizeLimit.BytesOfMega).toFixed(2)} MB</small>
            </>
          ) : (
            <>
              {placeholder}
              <small>{t('soundClips.create.audioFileAccepted')}</small>
            </>
          )}
        </PickButton>
        {file && (
          <VantriButton
            size="sm"
            variant={ButtonVariant.Default_100}
            disabled={isDisabled}
            onClick={() => onChange(undefined)}
          >
            {t('musicOnHold.audioTracks.removeFile')}
          </VantriButton>
        )}
      </div>
    </FormField>
  )
}

/** The button that the field's label and error belong to, and that is focused if the file has an error. */
function PickButton({ isDisabled, ...button }: ComponentProps<'button'> & { isDisabled: boolean }) {
  const field = useFieldAttributes(undefined)
  return (
    <button type="button" {...field} {...button} disabled={isDisabled} className={styles.pick}>
      <Upload size={18} aria-hidden />
      <span className={styles.text}>{button.children}</span>
    </button>
  )
}
