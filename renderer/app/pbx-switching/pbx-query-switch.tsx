import { useEffect, useEffectEvent, useRef } from 'react'
import { useTranslation } from 'react-i18next'
import { useLocation, useNavigate } from 'react-router'
import { useApi } from '@/core/session/use-api'
import { useUserSession } from '@/core/session/use-user-state'
import { askToConfirm } from '@/ui/dialog/confirmation'
import { refuseDuringCall, showSwitchWarning, switchPbx, warnOfFailedSwitch } from './switch-pbx'

const PARAMETER = 'pbx_id'

/** Draws nothing: offers the PBX that a link names by `?pbx_id=8`. */
export function PbxQuerySwitch() {
  const { t } = useTranslation()
  const { pbxes } = useApi()
  const { pathname, search, hash, state } = useLocation()
  const navigate = useNavigate()
  const currentPbxId = useUserSession(session => session.pbx?.id)
  const latestOffer = useRef(0)

  const offer = async (text: string) => {
    const ownOffer = ++latestOffer.current
    const id = readPbxId(text)
    if (id === undefined) {
      showSwitchWarning(
        t('pbxQuerySwitch.warning.invalid.title'),
        t('pbxQuerySwitch.warning.invalid.description'),
      )
      return
    }
    if (id === currentPbxId || (await refuseDuringCall())) return
    const answer = await pbxes.getPbx(id)
    if (ownOffer !== latestOffer.current) return
    if (!answer.ok || !answer.data) return warnOfFailedSwitch(answer)
    const pbx = answer.data
    askToConfirm({
      title: t('pbxQuerySwitch.confirm.title'),
      message: t('pbxQuerySwitch.confirm.message', { pbxName: pbx.name }),
      confirmText: t('pbxQuerySwitch.confirm.confirmText'),
      cancelText: t('pbxQuerySwitch.confirm.cancelText'),
      onConfirm: async () => {
        if (!(await refuseDuringCall())) await switchPbx(pbx)
      },
    })
  }
  const takeParameter = useEffectEvent((text: string) => {
    const parameters = new URLSearchParams(search)
    parameters.delete(PARAMETER)
    navigate({ pathname, search: parameters.toString(), hash }, { replace: true, state })
    void offer(text)
  })
  const text = new URLSearchParams(search).get(PARAMETER)
  useEffect(() => {
    if (text !== null) takeParameter(text)
  }, [text])
  return null
}

function readPbxId(text: string): number | undefined {
  const id = Number(text)
  return /^\d+$/.test(text) && Number.isSafeInteger(id) && id > 0 ? id : undefined
}
