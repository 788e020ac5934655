import { useEffect, useState } from 'react'
import { PreviewableImageMimeTypes } from '@/core/formats/files'

/** Returns a URL for the preview of an image, or undefined for other files. */
export function useLocalImagePreviewUrl(file: File | undefined): string | undefined {
  const [url, setUrl] = useState<string>()
  useEffect(() => {
    if (!file || !PreviewableImageMimeTypes.includes(file.type)) return
    const objectUrl = URL.createObjectURL(file)
    setUrl(objectUrl)
    return () => {
      URL.revokeObjectURL(objectUrl)
      setUrl(undefined)
    }
  }, [file])
  return url
}
