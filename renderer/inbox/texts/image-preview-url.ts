import { useEffect, useState } from 'react'
import { PreviewableImageMimeTypes } from '@/core/formats/files'

/** Returns a URL for the preview of an image, or undefined for other files. */
export function useImagePreviewUrl(file: File | undefined): string | undefined {
  const [address, setAddress] = useState<string>()
  useEffect(() => {
    if (!file || !PreviewableImageMimeTypes.includes(file.type)) return
    const made = URL.createObjectURL(file)
    setAddress(made)
    return () => {
      URL.revokeObjectURL(made)
      setAddress(undefined)
    }
  }, [file])
  return address
}
