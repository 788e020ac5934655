import { type ComponentProps, lazy, Suspense } from 'react'
import { useTranslation } from 'react-i18next'
import { LoadingState } from '../placeholder/loading-state'

const Viewer = lazy(() => import('./viewer/viewer'))

/** Shows a PDF, one page at a time, and fills its parent. The PDF library is only loaded when a PDF is shown. */
export function PdfViewer(properties: ComponentProps<typeof Viewer>) {
  const { t } = useTranslation()
  return (
    <Suspense fallback={<LoadingState title="" ariaLabel={t('loadingSpinner.label')} />}>
      <Viewer {...properties} />
    </Suspense>
  )
}
