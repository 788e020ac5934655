import { memo, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { DetailSection } from '@/ui/card/detail-section'
import type { DeviceModel } from '../device-queries'
import styles from './device-preview-card.module.css'

interface DevicePreviewCardProps {
  model: DeviceModel | undefined
  /** False while the catalogue is on its way: that is not "none". */
  isKnown?: boolean
}

/** A picture of the model, wherever one is to be had. */
export const DevicePreviewCard = memo(function DevicePreviewCard({
  model,
  isKnown = true,
}: DevicePreviewCardProps) {
  const { t } = useTranslation()
  const sources = useMemo(() => findPictures(model), [model])
  const [missing, setMissing] = useState<readonly string[]>([])
  const source = sources.find(address => !missing.includes(address))
  return (
    <div className={styles.card} data-empty={source === undefined || undefined}>
      <DetailSection title={t('devices.preview.title')}>
        {source ? (
          <img
            // Each its own element: a late failure of one picture says nothing of the next.
            key={source}
            className={styles.picture}
            src={source}
            alt={
              model ? `${model.manufacturer_name ?? ''} ${model.name}`.trim() : t('devices.preview.emptyAlt')
            }
            onError={() => setMissing([...missing, source])}
          />
        ) : (
          isKnown && <p className={styles.note}>{t('devices.preview.unavailable')}</p>
        )}
      </DetailSection>
    </div>
  )
})

function findPictures(model: DeviceModel | undefined): string[] {
  const name = model?.name.toLowerCase().replace(/[\s/]+/g, '_')
  const own = name
    ? ['jpg', 'png'].map(ending => `/assets/devices/${encodeURIComponent(name)}.${ending}`)
    : []
  return [...(model?.image_url ? [model.image_url] : []), ...own]
}
