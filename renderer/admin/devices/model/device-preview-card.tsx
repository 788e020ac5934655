import { memo, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import type { DeviceModel } from '../device-queries'
import styles from './device-preview-card.module.css'

interface DevicePreviewCardProps {
  model: DeviceModel | undefined
  /** False until the models have loaded. */
  hasLoaded?: boolean
}

/** An image of the model, from the first address where one loads. */
export const DevicePreviewCard = memo(function DevicePreviewCard({
  model,
  hasLoaded = true,
}: DevicePreviewCardProps) {
  const { t } = useTranslation()
  const sources = useMemo(() => getImageSources(model), [model])
  const [failedSources, setFailedSources] = useState<readonly string[]>([])
  const source = sources.find(address => !failedSources.includes(address))
  return (
    <div className={styles.card} data-empty={source === undefined || undefined}>
      <DetailSection title={t('devices.preview.title')}>
        {source ? (
          <img
            // The key creates an element for each address, so a late error of one image doesn't count for the next.
            key={source}
            className={styles.image}
            src={source}
            alt={
              model ? `${model.manufacturer_name ?? ''} ${model.name}`.trim() : t('devices.preview.emptyAlt')
            }
            onError={() => setFailedSources([...failedSources, source])}
          />
        ) : (
          hasLoaded && <p className={styles.note}>{t('devices.preview.unavailable')}</p>
        )}
      </DetailSection>
    </div>
  )
})

function getImageSources(model: DeviceModel | undefined): string[] {
  const name = model?.name.toLowerCase().replace(/[\s/]+/g, '_')
  const localSources = name
    ? ['jpg', 'png'].map(ending => `/assets/devices/${encodeURIComponent(name)}.${ending}`)
    : []
  return [...(model?.image_url ? [model.image_url] : []), ...localSources]
}
