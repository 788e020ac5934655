/*
 * Renders the collapsed part of the phone form, whose fields read and write the shared form state.
 * The current model decides which optional fields appear, and the current values decide whether
 * the Wi-Fi details do. The section opens when the form has an error for one of the listed fields.
 * `PageFields` adds the number of key pages and the number of keys that results from it.
 */
import { useTranslation } from 'react-i18next'
import type {
  DeviceJitterLevel,
  DeviceSipTransport,
  ServerGroupHostRole,
  WifiSecurity,
} from '@/core/service/devices'
import { CollapsibleSection } from '@/ui/card/collapsible-section'
import { SelectField, TextField } from '@/ui/fields/form-fields'
import styles from './device-form.module.css'
import { getKeyPageCountOptions, isWifiOnlyModel, supportsWifi } from './device-model-rules'
import { ReadOnlyField } from './read-only-field'
import type { DeviceFormState } from './use-device-form'
import { YES_NO_MENU_ITEMS } from './yes-or-no'

/**
 * The `content` of these option lists is a translation key that is passed on as it is, without
 * `t`. The type ties each `value` to what the service's types allow.
 */
const TRANSPORTS: readonly { value: DeviceSipTransport; content: string }[] = [
  { value: 'UDP', content: 'devices.options.transportUdp' },
  { value: 'TCP', content: 'devices.options.transportTcp' },
  { value: 'TLS', content: 'devices.options.transportTls' },
]
const JITTERS: readonly { value: DeviceJitterLevel; content: string }[] = [
  { value: 'low', content: 'devices.options.jitterLow' },
  { value: 'normal', content: 'devices.options.jitterNormal' },
  { value: 'high', content: 'devices.options.jitterHigh' },
]
/**
 * Not every host fits every transport: TCP with the secondary host is refused, for example. Both
 * lists still offer all their options, and the validation reports the conflict at
 * `server_group_host`, which is one of the fields that open this section.
 */
const HOSTS: readonly { value: ServerGroupHostRole; content: string }[] = [
  { value: 'primary', content: 'devices.options.serverGroupPrimary' },
  { value: 'secondary', content: 'devices.options.serverGroupSecondary' },
]
/**
 * The form stores this choice as a boolean, so true stands for STUN and false for the normal
 * method.
 */
const NAT_METHODS = [
  { value: false, content: 'devices.options.natNormal' },
  { value: true, content: 'devices.options.natStun' },
]
/**
 * Offered only while Wi-Fi is enabled, together with the network name and the password.
 */
const WIFI_SECURITY: readonly { value: WifiSecurity; content: string }[] = [
  { value: 'NONE', content: 'devices.options.wifiSecurityNone' },
  { value: 'WEP', content: 'devices.options.wifiSecurityWep' },
  { value: 'WPA', content: 'devices.options.wifiSecurityWpa' },
  { value: 'WPA3', content: 'devices.options.wifiSecurityWpa3' },
]

/** Fields that the service may reject. An error in one of them opens the section. */
const FIELDS = [
  'pages',
  'allow_provision_retrieval',
  'sidecar_enabled',
  'transport',
  'jitter',
  'server_group_host',
  'nat_method',
  'wifi_enabled',
  'acoustic_shield_enabled',
] as const

/** The connection settings and the optional features of the phone. */
export function DeviceAdvancedSection({ form }: { form: DeviceFormState }) {
  const { t } = useTranslation()
  // `model` can be undefined. The fields for the sidecar and the acoustic shield are then hidden,
  // but the NAT field is shown, because only an explicit false hides it. That matches
  // `normalizeDeviceModelFields`, which assumes NAT support if the service doesn't mention it.
  const { values, model, disabled } = form
  // Spread into each field, so that all of them share the form state and are disabled together.
  const field = { form, disabled }
  const isWifiOnly = isWifiOnlyModel(values.device_model, model)
  // A phone that has nothing but Wi-Fi gets no switch for it, since turning it off would leave no
  // connection. Its network details still appear below, provided that `wifi_enabled` is set in the
  // values.
  const offersWifi = supportsWifi(model) && !isWifiOnly
  return (
    <CollapsibleSection
      title={t('devices.form.advanced')}
      isInitiallyOpen={false}
      hasError={FIELDS.some(name => form.getError(name) !== undefined)}
    >
      <div className={styles.fields}>
        {model?.buttons_per_page ? <PageFields form={form} keysPerPage={model.buttons_per_page} /> : null}
        <SelectField
          {...field}
          name="allow_provision_retrieval"
          label={t('devices.form.allowProvisioning')}
          items={YES_NO_MENU_ITEMS}
        />
        {model?.sidecar_supported && (
          <SelectField
            {...field}
            name="sidecar_enabled"
            label={t('devices.form.sidecarEnabled')}
            items={YES_NO_MENU_ITEMS}
          />
        )}
        <SelectField {...field} name="transport" label={t('devices.form.transport')} items={TRANSPORTS} />
        <SelectField {...field} name="jitter" label={t('devices.form.jitter')} items={JITTERS} />
        <SelectField
          {...field}
          name="server_group_host"
          label={t('devices.form.serverGroupHost')}
          items={HOSTS}
        />
        {model?.supports_nat !== false && (
          <SelectField
            {...field}
            name="nat_method"
            label={t('devices.form.natTraversal')}
            items={NAT_METHODS}
          />
        )}
        {offersWifi && (
          <SelectField
            {...field}
            name="wifi_enabled"
            label={t('devices.form.wifiEnabled')}
            items={YES_NO_MENU_ITEMS}
          />
        )}
        {values.wifi_enabled && (offersWifi || isWifiOnly) && (
          <>
            <TextField {...field} name="wifi_network_ssid" label={t('devices.form.wifiNetworkSsid')} />
            <SelectField
              {...field}
              name="wifi_security_mode"
              label={t('devices.form.wifiSecurityMode')}
              items={WIFI_SECURITY}
            />
            <TextField
              {...field}
              name="wifi_password"
              type="password"
              label={t('devices.form.wifiPassword')}
            />
          </>
        )}
        {model?.supports_acoustic_shield && (
          <SelectField
            {...field}
            name="acoustic_shield_enabled"
            label={t('devices.form.acousticShieldEnabled')}
            items={YES_NO_MENU_ITEMS}
          />
        )}
      </div>
    </CollapsibleSection>
  )
}

/**
 * Rendered only for a model with a known, nonzero number of keys per page, so the total is never
 * zero for lack of that number.
 */
function PageFields({ form, keysPerPage }: { form: DeviceFormState; keysPerPage: number }) {
  const { t } = useTranslation()
  // Read from the form state, so choosing another number of pages also updates the total and the
  // help text.
  const { pages } = form.values
  const field = { form, disabled: form.disabled }
  // A phone without a page count, or with 0, is treated as having one page. With 9 keys per page,
  // 0 pages thus give a total of 9, and 3 pages give 27.
  const count = pages || 1
  const total = count * keysPerPage
  // The options are computed from the stored `pages`, not from `count`, and their values stay
  // numbers while only the visible text is a string. The help text gets its plural ending from
  // here: nothing for 1 page, an "s" for 3.
  return (
    <>
      <SelectField
        {...field}
        name="pages"
        label={t('devices.form.pages')}
        items={getKeyPageCountOptions(form.model, pages).map(value => ({ value, content: String(value) }))}
      />
      <ReadOnlyField
        label={t('devices.form.lineKeysAvailable')}
        value={String(total)}
        help={t('devices.form.lineKeysHelper', {
          pages: count,
          pageSuffix: count === 1 ? '' : 's',
          keysPerPage,
          total,
        })}
      />
    </>
  )
}
