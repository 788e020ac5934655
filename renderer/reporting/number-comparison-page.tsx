import { PhoneNumberComparisonReport } from './number-comparison/number-comparison'
import { WithPbxTimeZone } from './report/with-pbx-time-zone'

export function NumberComparisonPage() {
  return (
    <WithPbxTimeZone report="numberComparisonDashboard">
      {pbx => <PhoneNumberComparisonReport {...pbx} />}
    </WithPbxTimeZone>
  )
}
