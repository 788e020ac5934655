import { ExtensionComparisonReport } from './extension-comparison/extension-comparison'
import { WithPbxTimeZone } from './report/with-pbx-time-zone'

export function ExtensionComparisonPage() {
  return (
    <WithPbxTimeZone report="extensionComparisonDashboard">
      {pbx => <ExtensionComparisonReport {...pbx} />}
    </WithPbxTimeZone>
  )
}
