// The English texts that the first pages show. They travel with those pages; the rest of the table comes with
// the signed-in part (`all-texts.ts`). A page that is shown before that adds its groups here.
import {
  clockSkewBanner,
  common,
  forgotPassword,
  loadingSpinner,
  login,
  loginPrompt,
  pbxPicker,
  pbxPrompt,
  regionSelector,
  resetPassword,
  resourceErrorBoundary,
  router,
} from '../../../locales/en.json'

export const signedOutTexts = {
  clockSkewBanner,
  common,
  forgotPassword,
  loadingSpinner,
  login,
  loginPrompt,
  pbxPicker,
  pbxPrompt,
  regionSelector,
  resetPassword,
  resourceErrorBoundary,
  router,
}
