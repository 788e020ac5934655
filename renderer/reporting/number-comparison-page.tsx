import { NumberComparison } from './number-comparison/number-comparison'
import { InPbxTime } from './report/in-pbx-time'

export function NumberComparisonPage() {
  return <InPbxTime report="numberComparisonDashboard">{pbx => <NumberComparison {...pbx} />}</InPbxTime>
}
