import { useRef } from 'react'
import { useParams } from 'react-router'
import { SharedAnalyticsEvent } from '@/core/analytics/shared-events'
import { AnalyticsNamespace, telemetry } from '@/core/analytics/tracker'
import { useUserSession } from '@/core/session/use-user-session'
import { useIsListOverlay, useListPanelToggle, useToggleListPanelBySelection } from '@/ui/list/list-panel'
import { ResponsivePage } from '@/ui/list/responsive-page'
import { SettingsSection } from './frame/section'
import { SelectedSettingsSection } from './frame/selected-settings-section'
import { SettingsMenu } from './frame/settings-menu'
import type { SettingsMenuEntry } from './frame/use-all-settings-menu-entries'
import { useHashTargetFocus } from './hash-target/use-hash-target-focus'
import styles from './settings-page.module.css'

/** Shows the menu of the user's settings beside the section that the URL names. */
export function SettingsPage() {
  const { setting } = useParams()
  const section = setting ?? SettingsSection.PROFILE
  const pbxId = useUserSession(session => session.pbxId)
  const panel = useRef<HTMLDivElement>(null)
  const isSliding = useIsListOverlay()
  const { togglePanelVisibility } = useListPanelToggle()
  // On a narrow page, the menu would cover the target of a link.
  useToggleListPanelBySelection(setting)
  useHashTargetFocus()
  if (pbxId === undefined) return null

  const open = ({ label, value }: SettingsMenuEntry) => {
    telemetry.track(AnalyticsNamespace.SHARED, SharedAnalyticsEvent.SettingsMenuChanged, { label, value })
    togglePanelVisibility(false)
    // The menu slides away, and the focus would be lost with it.
    if (isSliding) panel.current?.focus()
  }
  return (
    <ResponsivePage
      listPanelProps={{ className: styles.menu }}
      listPanel={<SettingsMenu section={section} onSelect={open} />}
      detailPanel={
        <div ref={panel} className={styles.section} tabIndex={-1}>
          <SelectedSettingsSection key={section} section={section} pbxId={pbxId} />
        </div>
      }
    />
  )
}
