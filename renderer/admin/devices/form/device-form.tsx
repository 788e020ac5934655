import { useTranslation } from 'react-i18next'
import { Link } from 'react-router'
import { AppRoute } from '@/core/page/app-route'
import type { Device } from '@/core/service/devices'
import { FormPage } from '@/ui/form-page/form-page'
import { DeviceButtonGrid } from '../keys/device-button-grid'
import { DevicePreviewCard } from '../model/device-preview-card'
import { DeviceAdvancedSection } from './advanced-section'
import styles from './device-form.module.css'
import { DeviceInfoSection } from './device-info-section'
import { DeviceOptionsErrorBanner } from './device-options-error-banner'
import { SAVE_AND_REBOOT_BUTTON_VALUE, useDeviceForm } from './use-device-form'
import { DeviceUserAndDisplaySection } from './user-and-display-section'

interface DeviceFormProps {
  pbxId: number
  /** The stored phone. Missing for a new one. */
  device?: Device
  isStaff: boolean
}

export function DeviceForm({ pbxId, device, isStaff }: DeviceFormProps) {
  const { t } = useTranslation()
  const form = useDeviceForm({ pbxId, device, isStaff })
  const { values, model, saveErrors, options } = form
  return (
    <FormPage
      form={form}
      title={t(device ? 'devices.edit.heading' : 'devices.new.heading')}
      backLabel={t('common.back')}
      saveLabel={t(device ? 'devices.common.save' : 'devices.form.createDevice')}
      otherSaveButtons={
        device ? [{ value: SAVE_AND_REBOOT_BUTTON_VALUE, label: t('devices.common.saveAndReboot') }] : []
      }
      canSave={form.isComplete}
      obstacles={
        saveErrors.length > 0 && (
          <>
            <strong>{t('devices.form.cannotSaveTitle')}</strong>
            {saveErrors.map(text => (
              <span key={text} className={styles.saveError}>
                {text}
              </span>
            ))}
          </>
        )
      }
      cancelLabel={t('devices.common.cancel')}
      onCancel={form.leave}
    >
      {device && <Link to={AppRoute.DEVICES}>{t('devices.common.backToList')}</Link>}
      <DeviceOptionsErrorBanner options={options} />
      <div className={styles.top}>
        <DeviceInfoSection form={form} device={device} isStaff={isStaff} />
        <DevicePreviewCard model={model} hasLoaded={options.models !== undefined} />
      </div>
      <DeviceAdvancedSection form={form} />
      <DeviceUserAndDisplaySection form={form} device={device} />
      {/* The number of keys is unknown until the models have loaded. */}
      {values.device_model !== '' && options.models && (
        <DeviceButtonGrid
          pbxId={pbxId}
          model={model}
          sidecarEnabled={values.sidecar_enabled}
          primaryExtensionId={values.primary_extension || undefined}
          lineButtonCount={form.lineKeys}
          buttons={values.buttons}
          onChange={form.changeKeys}
          onButtonValidationError={form.setHasKeyProblem}
        />
      )}
    </FormPage>
  )
}
