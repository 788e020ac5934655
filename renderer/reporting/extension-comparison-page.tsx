import { ExtensionComparison } from './extension-comparison/extension-comparison'
import { WithPbxTimeZone } from './report/in-pbx-time'

export function ExtensionComparisonPage() {
  return (
    <WithPbxTimeZone report="extensionComparisonDashboard">
      {pbx => <ExtensionComparison {...pbx} />}
    </WithPbxTimeZone>
  )
}
