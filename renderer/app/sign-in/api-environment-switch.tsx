/*
 * Shows the current service and a button that switches to production or staging. The choice is
 * saved first and the page then reloads, because the component reads the environment only while
 * rendering.
 */
import {
  ApiEnvironment,
  BUILD_ENVIRONMENT,
  getApiEnvironment,
  setApiEnvironment,
} from '@/core/platform/environment'
import { ButtonVariant, VantriButton } from '@/ui/button/vantri-button'
import styles from './api-environment-switch.module.css'

/** Lets developers switch the service. Production builds don't show it. */
export function ApiEnvironmentSwitch() {
  if (BUILD_ENVIRONMENT === ApiEnvironment.PRODUCTION) return null
  const current = getApiEnvironment()
  // Every environment except production leads to production, so "production_uk" gets there first
  // and reaches staging with a second switch.
  const target = current === ApiEnvironment.PRODUCTION ? ApiEnvironment.STAGING : ApiEnvironment.PRODUCTION
  const switchEnvironment = () => {
    setApiEnvironment(target)
    location.reload()
  }
  return (
    <div className={styles.box}>
      <span>{capitalize(current)} API Environment</span>
      <VantriButton variant={ButtonVariant.Default_300} size="sm" onClick={switchEnvironment}>
        Switch to {capitalize(target)}
      </VantriButton>
    </div>
  )
}

/**
 * Changes only the first letter: "production_uk" becomes "Production_uk".
 */
const capitalize = (name: string) => name.charAt(0).toUpperCase() + name.slice(1)
