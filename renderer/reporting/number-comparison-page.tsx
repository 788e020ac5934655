import { NumberComparison } from './number-comparison/number-comparison'
import { WithPbxTimeZone } from './report/in-pbx-time'

export function NumberComparisonPage() {
  return (
    <WithPbxTimeZone report="numberComparisonDashboard">
      {pbx => <NumberComparison {...pbx} />}
    </WithPbxTimeZone>
  )
}
