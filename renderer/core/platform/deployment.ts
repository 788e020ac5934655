// The settings of this deployment: hosts, addresses and the support line. They stand inside the page
// (`<script id="deployment">`), put there by the build and replaced by whoever serves the page elsewhere.
import type settings from './deployment.json'

export type Deployment = typeof settings

export const DEPLOYMENT_ELEMENT_ID = 'deployment'

export const deployment: Deployment = readDeployment()

/** The support line, as it is dialled and as it is shown. */
export const SUPPORT_PHONE_NUMBER = deployment.support.phone

function readDeployment(): Deployment {
  const text = document.getElementById(DEPLOYMENT_ELEMENT_ID)?.textContent
  if (!text) throw new Error('The page has no deployment settings.')
  return JSON.parse(text)
}
