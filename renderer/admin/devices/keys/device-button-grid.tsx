/*
 * Shows the keys of a phone in one table and those of its expansion module in another, and passes
 * edits to the parent, which owns the keys. The stored keys become a layout with rows for the
 * available positions; a table reports a change or a move to the layout hook, which calls back
 * with the changed keys and the layouts before and after. These are merged into the full list for
 * `onChange`. The component's own state is just the copy of the keys that lets the user take back
 * a second line.
 */
import { useQuery } from '@tanstack/react-query'
import { memo, useEffect, useEffectEvent, useMemo, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { ConfirmDialog } from '@/ui/dialog/confirm-dialog'
import { AlertBanner } from '@/ui/text/alert-banner'
import { type DeviceModel, phoneLinesQuery, sharedVoicemailBoxesQuery } from '../device-queries'
import { type PhoneKey, replacePhoneKeys } from '../key-layout'
import styles from './device-button-grid.module.css'
import { usePhoneKeyOptions } from './key-options'
import { PhoneKeyTable } from './key-table'
import { findPhoneKeyLayoutErrors, getPhoneKeyErrorKind, hasTooManyLineKeys } from './phone-key-layout'
import { usePhoneKeyLayout } from './use-key-layout'

interface DeviceButtonGridProps {
  pbxId: number
  /** Whether an expansion module is connected to the phone. */
  sidecarEnabled: boolean
  primaryExtensionId: number | undefined
  /**
   * While this is undefined and `lineButtonCount` isn't set, there are no rows, and the section
   * asks for a model instead.
   */
  model: DeviceModel | undefined
  /**
   * May hold keys at positions that have no row, such as key 8 on a model with five. An edit of
   * another key leaves them in the list.
   */
  buttons: readonly PhoneKey[]
  /** Called with all keys after each change. Unchanged ones are the same objects as before. */
  onChange: (buttons: readonly PhoneKey[]) => void
  /** The number of keys. Defaults to that of the model. */
  lineButtonCount?: number | undefined
  /** Called with whether the keys prevent saving the phone. */
  onButtonValidationError: (hasProblem: boolean) => void
}

/** Edits the keys of a desk phone and of its expansion module. */
export const DeviceButtonGrid = memo(function DeviceButtonGrid({
  pbxId,
  sidecarEnabled,
  primaryExtensionId,
  model,
  buttons,
  onChange,
  lineButtonCount,
  onButtonValidationError,
}: DeviceButtonGridProps) {
  const { t } = useTranslation()
  const lines = useQuery(phoneLinesQuery(pbxId))
  const boxes = useQuery(sharedVoicemailBoxesQuery(pbxId))
  const options = usePhoneKeyOptions({ lines: lines.data, boxes: boxes.data, primaryExtensionId })
  /** The keys before a second line was added. Set while the confirmation dialog is open. */
  const [keysBeforeSecondLine, setKeysBeforeSecondLine] = useState<readonly PhoneKey[]>()
  // `lineButtonCount` wins over the model even when it is 0. Keys of the expansion module need
  // both the switch and a model that supports it; otherwise their count is 0 and their section is
  // hidden.
  const { layout, getRowId, changeKey, moveKey } = usePhoneKeyLayout({
    buttons,
    lineCount: lineButtonCount ?? model?.dss_key_count ?? 0,
    sidecarCount: sidecarEnabled && model?.sidecar_supported ? (model.sidecar_button_count ?? 0) : 0,
    primaryExtensionId,
    // Asks just when this change crosses the limit, so a phone that was stored with several lines
    // isn't questioned on load or on later edits. `buttons` is still the list from before the
    // change here, which makes it the copy to return to. The change itself is passed on at once,
    // while the dialog is open.
    onChange: (changedKeys, before, after) => {
      if (!hasTooManyLineKeys(before, model?.name) && hasTooManyLineKeys(after, model?.name))
        setKeysBeforeSecondLine(buttons)
      onChange(replacePhoneKeys(buttons, changedKeys))
    },
  })

  const errors = useMemo(() => findPhoneKeyLayoutErrors(layout), [layout])
  const hasErrors = errors.watchedTwice.size > 0 || errors.usedTwice.size > 0 || errors.isIncomplete
  // Lets the effect call the latest callback without depending on it. A parent that passes a new
  // function on each render therefore doesn't trigger another report.
  const notifyValidation = useEffectEvent(onButtonValidationError)
  // Reports once on mount, also when there is no problem, and then when the result flips. Going
  // from one conflict to two reports nothing new.
  useEffect(() => notifyValidation(hasErrors), [hasErrors])

  // Marks a section by its own keys, so a problem in the expansion module doesn't flag the section
  // of the phone.
  const hasKeyError = (keys: typeof layout.LineButton) =>
    keys.some(key => getPhoneKeyErrorKind(key, errors) !== undefined)
  const table = { getRowId, options, errors, onChange: changeKey, onMove: moveKey }
  const { LineButton: lineKeys, SidecarButton: sidecarKeys } = layout
  // Enough for confirming, since the parent already has the second line.
  const close = () => setKeysBeforeSecondLine(undefined)
  return (
    <>
      <CollapsibleSection
        title={t('devices.buttons.linesAndButtons')}
        note={
          model && t('devices.buttons.lineButtonHelper', { count: lineKeys.length, modelName: model.name })
        }
        hasError={hasKeyError(lineKeys)}
      >
        {lineKeys.length > 0 ? (
          <PhoneKeyTable type="LineButton" rows={lineKeys} {...table} />
        ) : (
          t(model ? 'devices.buttons.noSlotsForModel' : 'devices.buttons.selectModelForSlots')
        )}
        {hasTooManyLineKeys(layout, model?.name) && (
          <AlertBanner className={styles.warning}>
            <strong>{t('devices.buttons.multipleLineWarningTitle')}</strong>
            <br />
            {t('devices.buttons.multipleLineWarning')}
          </AlertBanner>
        )}
      </CollapsibleSection>
      {sidecarKeys.length > 0 && (
        <CollapsibleSection
          title={t('devices.buttons.sidecarButtons')}
          note={t('devices.buttons.sidecarButtonHelper', { count: sidecarKeys.length })}
          hasError={hasKeyError(sidecarKeys)}
        >
          <PhoneKeyTable type="SidecarButton" rows={sidecarKeys} {...table} />
        </CollapsibleSection>
      )}
      <ConfirmDialog
        open={keysBeforeSecondLine !== undefined}
        title={t('devices.buttons.multipleLineWarningTitle')}
        message={t('devices.buttons.multipleLineWarning')}
        confirmLabel={t('devices.buttons.multipleLineWarningProceed')}
        cancelLabel={t('devices.buttons.multipleLineWarningCancel')}
        onConfirm={close}
        onClose={() => {
          // Cancelling hands the saved list back as a whole, which also restores a key that the
          // new line had replaced.
          if (keysBeforeSecondLine) onChange(keysBeforeSecondLine)
          close()
        }}
      />
    </>
  )
})
