/*
 * Passes the attachment types and size limit to a real dropzone, to check that it understands
 * them, and then reads files as data URLs.
 */
import { render } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useDropzone } from 'react-dropzone'
import { expect, it } from 'vitest'
import { FileSizeLimit, MmsAcceptedMimeTypes, readFileAsDataUrl } from './files'

/**
 * Shows one word per accepted file and the error codes of rejected ones, so a test can wait for
 * the outcome as text.
 */
function Picker() {
  const { acceptedFiles, fileRejections, getInputProps } = useDropzone({
    accept: MmsAcceptedMimeTypes,
    maxSize: FileSizeLimit.MAX_MMS,
  })
  const accepted = acceptedFiles.map(() => 'accepted')
  return (
    <>
      <input {...getInputProps()} />
      <output>
        {accepted.concat(fileRejections.flatMap(({ errors }) => errors.map(error => error.code)))}
      </output>
    </>
  )
}

// A file of exactly the maximum size is accepted, and one byte more is too large. `voice.3gp` has
// no type and gets through by its extension.
it.each([
  ['photo.jpg', 'image/jpeg', FileSizeLimit.MAX_MMS, 'accepted'],
  ['voice.3gp', '', 1, 'accepted'],
  ['photo.png', 'image/png', FileSizeLimit.MAX_MMS + 1, 'file-too-large'],
  ['letter.pdf', 'application/pdf', 1, 'file-invalid-type'],
])('checks the attachment %s of type "%s" with %d bytes', async (name, type, size, outcome) => {
  const { container, findByText } = render(<Picker />)
  const input = container.querySelector('input')
  const file = new File([new Uint8Array(size)], name, { type })
  // `applyAccept: false` stops the simulated user from filtering by the input's `accept`
  // attribute. Otherwise the PDF would never reach the dropzone.
  if (input) await userEvent.upload(input, file, { applyAccept: false })
  expect(await findByText(outcome)).toBeTruthy()
})

it('reads a file as a data URL', async () => {
  expect(await readFileAsDataUrl(new File(['Hi'], 'hi.txt', { type: 'text/plain' }))).toBe(
    'data:text/plain;base64,SGk=',
  )
  expect(await readFileAsDataUrl(undefined)).toBeNull()
})
