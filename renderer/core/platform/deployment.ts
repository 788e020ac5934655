// The settings of this deployment, such as hosts and links. The build writes them into the page
// (`<script id="deployment">`), and a web server may replace them there.
import type settings from './deployment.json'

export type DeploymentSettings = typeof settings

export const DEPLOYMENT_SETTINGS_ELEMENT_ID = 'deployment'

export const deployment: DeploymentSettings = readDeployment()

/** The phone number of the support, for dialing and for display. */
export const SUPPORT_PHONE_NUMBER = deployment.support.phone

function readDeployment(): DeploymentSettings {
  const text = document.getElementById(DEPLOYMENT_SETTINGS_ELEMENT_ID)?.textContent
  if (!text) throw new Error('The page has no deployment settings.')
  return JSON.parse(text)
}
