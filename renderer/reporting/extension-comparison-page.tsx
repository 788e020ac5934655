import { ExtensionComparison } from './extension-comparison/extension-comparison'
import { InPbxTime } from './report/in-pbx-time'

export function ExtensionComparisonPage() {
  return (
    <InPbxTime report="extensionComparisonDashboard">{pbx => <ExtensionComparison {...pbx} />}</InPbxTime>
  )
}
