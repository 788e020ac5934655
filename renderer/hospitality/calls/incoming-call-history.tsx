import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { CurrentHotel } from '../records/hotel'
import { recentIncomingHotelCallsQuery } from '../records/hotel-calls'
import { HotelCallsPanelLayout } from './call-panel-layout'
import styles from './call-panel-layout.module.css'
import { formatCallTime } from './format-call'

/** Shows the latest incoming calls of the hotel. */
export function HotelIncomingCallHistory({ hotel }: { hotel: CurrentHotel }) {
  const { t } = useTranslation()
  const calls = useQuery(recentIncomingHotelCallsQuery(hotel))
  const placeholder = t('hotels.common.placeholder')
  return (
    <HotelCallsPanelLayout
      title={t('hotels.dashboard.incomingCallHistory')}
      columns={[
        t('hotels.dashboard.number'),
        t('hotels.dashboard.name'),
        t('hotels.dashboard.time'),
        t('hotels.dashboard.destination'),
      ]}
      calls={calls}
      loadingText={t('hotels.dashboard.loadingCalls', 'Loading calls...')}
      placeholderCount={8}
      emptyText={t('hotels.dashboard.noIncomingCalls')}
      renderCall={({ id, number, name, at, destination }) => (
        <tr key={id}>
          <td>{number || placeholder}</td>
          <td className={styles.truncated}>{name || placeholder}</td>
          <td>{formatCallTime(at)}</td>
          <td>{destination || placeholder}</td>
        </tr>
      )}
      footer={t('hotels.dashboard.latestCallsCount', 'Showing latest {{count}} calls', {
        count: calls.data?.length ?? 0,
      })}
    />
  )
}
