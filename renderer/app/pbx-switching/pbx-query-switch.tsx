/*
 * Takes the PBX parameter out of the address and turns it into a question to the user. An effect
 * passes each new value to `handleParameter`, which cleans the address and, for another PBX,
 * starts `offerSwitch`. That one loads the PBX, asks, and stores the linked page before it calls
 * `switchPbx`, so that the page is ready when the PBX changes.
 */
import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { type Path, useLocation, useNavigate } from 'react-router'
import { PBX_ID_PARAMETER, parsePbxId } from '@/core/page/pbx-parameter'
import { useSearchParamsState } from '@/core/page/search-params'
import { hasUnsavedWorkInAnyTab } from '@/core/session/unsaved-work'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-session'
import { getCurrentPbxId } from '@/core/session/user-session-record'
import { openConfirmationDialog } from '@/ui/dialog/confirmation'
import { clearPageToOpenAfterPbxSwitch, storePageToOpenAfterPbxSwitch } from './page-to-open-after-pbx-switch'
import { getPathAfterPbxSwitch, getQueryStringAfterPbxSwitch } from './path-after-pbx-switch'
import {
  showCallInProgressModalIfOnCall,
  showPbxSwitchError,
  showPbxSwitchWarningToast,
  switchAfterChangesConfirmation,
  switchPbx,
} from './switch-pbx'

/**
 * Offers to switch to the PBX of a link with `?pbx_id=8`. The linked page opens only after the switch. Until then the
 * user sees the start of its area. Renders nothing.
 */
export function PbxQuerySwitch() {
  const { t } = useTranslation()
  const { pbxes } = useApi()
  const { pathname, hash, state } = useLocation()
  const [params, changeParams] = useSearchParamsState()
  const navigate = useNavigate()
  const currentPbxId = useUserSession(session => session.pbx?.id)
  const latestOfferId = useRef(0)

  const offerSwitch = async (offerId: number, id: number, path: Path) => {
    if (await showCallInProgressModalIfOnCall()) return
    const response = await pbxes.getPbx(id)
    // If a second link was handled while this one was loading, the counter is at 2 and offer 1
    // ends here, without a dialog or an error.
    if (offerId !== latestOfferId.current) return
    // The user has switched to this PBX while the request was pending.
    if (getCurrentPbxId() === id) return navigate(path)
    if (!response.ok || !response.data) return showPbxSwitchError(response)
    const pbx = response.data
    openConfirmationDialog({
      getTexts: t => ({
        title: t('pbxQuerySwitch.confirm.title'),
        message: t('pbxQuerySwitch.confirm.message', { pbxName: pbx.name }),
        confirmText: t('pbxQuerySwitch.confirm.confirmText'),
        cancelText: t('pbxQuerySwitch.confirm.cancelText'),
      }),
      onConfirm: async () => {
        // A call may have started while the dialog was open, so the check at the beginning is not
        // enough.
        if (await showCallInProgressModalIfOnCall()) return
        // The link may have opened while this tab has a dialog with unsaved work, which the switch closes.
        await switchAfterChangesConfirmation(hasUnsavedWorkInAnyTab(), async () => {
          // Clearing compares by identity, so both calls need the same object. A failed switch
          // then removes its own page, but not one that a later link has stored.
          const page = { pbxId: pbx.id, path }
          storePageToOpenAfterPbxSwitch(page)
          if (!(await switchPbx(pbx))) clearPageToOpenAfterPbxSwitch(page)
        })
      },
    })
  }
  const handleParameter = useEffectEvent((text: string) => {
    const offerId = ++latestOfferId.current
    const id = parsePbxId(text)
    if (id !== undefined && id !== currentPbxId) {
      const otherParams = removePbxParam(params).toString()
      // For `/faxes/14?pbx_id=8` the user sees `/faxes` meanwhile, while the full path without the
      // parameter goes to `offerSwitch`.
      const start = getPathAfterPbxSwitch(pathname)
      navigate(
        { pathname: start, search: getQueryStringAfterPbxSwitch(start, otherParams) },
        { replace: true },
      )
      void offerSwitch(offerId, id, { pathname, search: otherParams, hash })
      return
    }
    // The link is invalid or names the current PBX, so the page stays and only loses the
    // parameter. `state` is passed on because the navigation would drop it otherwise.
    changeParams(removePbxParam, { replace: true, state })
    if (id === undefined) {
      showPbxSwitchWarningToast(
        t('pbxQuerySwitch.warning.invalid.title'),
        t('pbxQuerySwitch.warning.invalid.description'),
      )
    }
  })
  const text = params.get(PBX_ID_PARAMETER)
  useEffect(() => {
    // Only a missing parameter is skipped; one without a value is handled. Once the parameter is
    // removed, the text is null again, so the same link works a second time.
    if (text !== null) handleParameter(text)
  }, [text])
  return null
}

function removePbxParam(params: URLSearchParams): URLSearchParams {
  // The caller's parameters are left as they are; only the copy loses the id.
  const otherParams = new URLSearchParams(params)
  otherParams.delete(PBX_ID_PARAMETER)
  return otherParams
}
