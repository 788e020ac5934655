import { ApiEnvironment, getApiEnvironment } from '@/core/platform/environment'
import styles from './top-banner.module.css'

/** Shows developers which service they use. Customers never see it. */
export function ApiEnvironmentBadge() {
  switch (getApiEnvironment()) {
    case ApiEnvironment.LOCAL:
      return <p className={styles.environment}>Local API Environment</p>
    case ApiEnvironment.STAGING:
      return <p className={styles.environment}>Staging API Environment</p>
    case ApiEnvironment.PRODUCTION:
    case ApiEnvironment.PRODUCTION_UK:
      return null
  }
}
