// The English texts of pages before the sign-in, which are bundled with them. `all-texts.ts` adds the others after the
// sign-in. Add the groups of a new page here if users can see it before that.
import {
  callInProgressModal,
  clockSkewBanner,
  common,
  errorState,
  forgotPassword,
  loadingSpinner,
  loadingState,
  login,
  loginPrompt,
  pbxPicker,
  pbxPrompt,
  regionSelector,
  resetPassword,
  resourceErrorBoundary,
  router,
  tooltips,
} from '../../../locales/en.json'

export const signedOutTexts = {
  callInProgressModal,
  clockSkewBanner,
  common,
  errorState,
  forgotPassword,
  loadingSpinner,
  loadingState,
  login,
  loginPrompt,
  pbxPicker,
  pbxPrompt,
  regionSelector,
  resetPassword,
  resourceErrorBoundary,
  router,
  tooltips,
}
