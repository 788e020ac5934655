import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { type Path, useLocation, useNavigate } from 'react-router'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { askToConfirm } from '@/ui/dialog/confirmation'
import { findAreaStart, findSearchAtStart } from './area-start'
import { clearStoredLinkedPage, PBX_PARAMETER, storeLinkedPage } from './linked-page'
import { refuseDuringCall, showSwitchWarning, switchPbx, warnOfFailedSwitch } from './switch-pbx'

/**
 * Renders nothing: offers the PBX that a link names by `?pbx_id=8`. What the link leads to opens only under that PBX;
 * until then the user sees the start of its area.
 */
export function PbxQuerySwitch() {
  const { t } = useTranslation()
  const { pbxes } = useApi()
  const { pathname, search, hash, state } = useLocation()
  const navigate = useNavigate()
  const currentPbxId = useUserSession(session => session.pbx?.id)
  const latestOffer = useRef(0)

  const offer = async (id: number, path: Path) => {
    const ownOffer = ++latestOffer.current
    if (await refuseDuringCall()) return
    const response = await pbxes.getPbx(id)
    if (ownOffer !== latestOffer.current) return
    if (!response.ok || !response.data) return warnOfFailedSwitch(response)
    const pbx = response.data
    askToConfirm({
      title: t('pbxQuerySwitch.confirm.title'),
      message: t('pbxQuerySwitch.confirm.message', { pbxName: pbx.name }),
      confirmText: t('pbxQuerySwitch.confirm.confirmText'),
      cancelText: t('pbxQuerySwitch.confirm.cancelText'),
      onConfirm: async () => {
        if (await refuseDuringCall()) return
        const page = { pbxId: pbx.id, path }
        storeLinkedPage(page)
        if (!(await switchPbx(pbx))) clearStoredLinkedPage(page)
      },
    })
  }
  const handleParameter = useEffectEvent((text: string) => {
    const parameters = new URLSearchParams(search)
    parameters.delete(PBX_PARAMETER)
    const path = { pathname, search: parameters.toString(), hash }
    const id = readPbxId(text)
    if (id !== undefined && id !== currentPbxId) {
      const start = findAreaStart(pathname)
      navigate({ pathname: start, search: findSearchAtStart(start, path.search) }, { replace: true })
      void offer(id, path)
      return
    }
    navigate(path, { replace: true, state })
    if (id === undefined) {
      showSwitchWarning(
        t('pbxQuerySwitch.warning.invalid.title'),
        t('pbxQuerySwitch.warning.invalid.description'),
      )
    }
  })
  const text = new URLSearchParams(search).get(PBX_PARAMETER)
  useEffect(() => {
    if (text !== null) handleParameter(text)
  }, [text])
  return null
}

function readPbxId(text: string): number | undefined {
  const id = Number(text)
  return /^\d+$/.test(text) && Number.isSafeInteger(id) && id > 0 ? id : undefined
}
