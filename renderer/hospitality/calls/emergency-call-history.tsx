import { useQuery } from '@tanstack/react-query'
import { useTranslation } from 'react-i18next'
import type { CurrentHotel } from '../records/hotel'
import { hotelEmergencyCallsQuery } from '../records/hotel-calls'
import { HotelCallsPanelLayout } from './call-panel-layout'
import { formatCallTime, formatCompactDuration } from './format-call'

const DEFAULT_DESTINATIONS = '911/933'

/** Shows the emergency calls from the rooms. */
export function HotelEmergencyCallHistory({ hotel }: { hotel: CurrentHotel }) {
  const { t } = useTranslation()
  const calls = useQuery(hotelEmergencyCallsQuery(hotel))
  const destination = calls.data?.[0]?.destination_number || DEFAULT_DESTINATIONS
  return (
    <HotelCallsPanelLayout
      title={t('hotels.dashboard.emergencyHistory')}
      columns={[
        t('hotels.dashboard.room'),
        t('hotels.dashboard.timeAndDate'),
        t('hotels.dashboard.duration'),
      ]}
      calls={calls}
      loadingText={t('hotels.dashboard.loadingEmergencyCalls', 'Loading emergency calls...')}
      placeholderCount={6}
      emptyText={t('hotels.dashboard.noEmergencyCalls')}
      renderCall={({ id, src_ext, call_time, billable_duration }) => (
        <tr key={id}>
          <td>{src_ext}</td>
          <td>{formatCallTime(call_time)}</td>
          <td>{formatCompactDuration(billable_duration)}</td>
        </tr>
      )}
      footer={t('hotels.dashboard.emergencyFooter', { destination })}
    />
  )
}
