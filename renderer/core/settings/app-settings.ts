// All settings of a user. Components that need only a few should use `useAppSetting`, `useIsDoNotDisturbOn`,
// `useIsWebPhoneSetUp`, `useTrackedLinesAndLots` or `useSpeedDials` instead, so that they render only when those change.
import { useAtomValue } from 'jotai'
import { useMemo } from 'react'
import type { WindowAnchor } from '../../../bridge/popup-window'
import { setDoNotDisturb } from './do-not-disturb'
import { removeSpeedDial, updateSpeedDial, useSpeedDials } from './speed-dials'
import { type ClickToCallMode, changeAppSettings, type Ringtone, useAppSetting } from './stored-settings'
import { createTrackedLinesAndLotsActions, useTrackedLinesAndLots } from './tracked-lines-and-lots'
import { isWebPhoneSetUpAtom } from './web-phone'

/**
 * Created once per module, so each function keeps its identity across renders. Those built on
 * `changeAppSettings` pass a single field, which is merged into its group. The other fields of the
 * group stay, and a value equal to the current one leaves the settings object as it is.
 */
const mutators = {
  setShouldAutoAnswer: (shouldAutoAnswer: boolean) => changeAppSettings('clickToCall', { shouldAutoAnswer }),
  setClickToCallMode: (clickToCallMode: ClickToCallMode) =>
    changeAppSettings('clickToCall', { clickToCallMode }),
  setWebPhoneEnabled: (isEnabled: boolean) => changeAppSettings('webPhone', { isEnabled }),
  setRingtone: (ringtone: Ringtone) => changeAppSettings('webPhone', { ringtone }),
  setHasCallWaiting: (hasCallWaiting: boolean) => changeAppSettings('webPhone', { hasCallWaiting }),
  setAllowClickToCallIncoming: (allowClickToCallIncoming: boolean) =>
    changeAppSettings('webPhone', { allowClickToCallIncoming }),
  setEnableCallerIdSelection: (enableCallerIdSelection: boolean) =>
    changeAppSettings('webPhone', { enableCallerIdSelection }),
  setHasNewTextSound: (hasNewTextSound: boolean) => changeAppSettings('notifications', { hasNewTextSound }),
  setCallCenterAgentEnabled: (isEnabled: boolean) => changeAppSettings('callCenter', { isEnabled }),
  setFaxCoverPageEnabled: (includeCoverPage: boolean) => changeAppSettings('fax', { includeCoverPage }),
  setPopupPosition: (position: WindowAnchor) => changeAppSettings('popup', { position }),
  // Undefined clears the choice, so the language of the browser applies again.
  setPreferredLanguage: (preferredLanguage?: string) => changeAppSettings('language', { preferredLanguage }),
  setDoNotDisturb,
  updateSpeedDial,
  removeSpeedDial,
}

/**
 * Combines three separately stored parts into one object. `pbx` and `speedDial` are only added to
 * the returned copy and are never written into the entry of the app settings.
 */
export function useAppSettings(pbxId?: number) {
  const settings = useAppSetting(all => all)
  const pbx = useTrackedLinesAndLots(pbxId)
  const speedDial = useSpeedDials()
  const canUseWebPhone = useIsWebPhoneSetUp()
  // The result stays the same object until a dependency changes. `pbxId` is one of them because
  // the actions for lines and lots are bound to it. `mutators` is constant and needs no entry.
  return useMemo(
    () => ({
      settings: { ...settings, pbx, speedDial },
      canUseWebPhone,
      ...mutators,
      ...createTrackedLinesAndLotsActions(pbxId),
    }),
    [settings, pbx, speedDial, canUseWebPhone, pbxId],
  )
}

/**
 * Reads the same atom that decides whether a stored do-not-disturb end applies.
 */
export function useIsWebPhoneSetUp(): boolean {
  return useAtomValue(isWebPhoneSetUpAtom)
}
