import type { TFunction } from 'i18next'
import type { Integration } from '@/core/service/integrations'

/** The ids of the integrations that have their own form or need no remote id. */
export const SpecialIntegrationId = {
  Yapi: 2,
  Legwork: 4,
  XlDent: 5,
  WebhooksV2: 6,
  FlexDental: 8,
  Dolphin: 28,
} as const

const IDS_WITHOUT_REMOTE_PBX_ID: readonly number[] = [
  SpecialIntegrationId.Yapi,
  SpecialIntegrationId.Legwork,
  SpecialIntegrationId.FlexDental,
]

export function needsRemotePbxId({ id }: Integration): boolean {
  return !IDS_WITHOUT_REMOTE_PBX_ID.includes(id)
}

export function isIntegrationConfigured({ is_configured, pbx_integration_id }: Integration): boolean {
  return is_configured ?? pbx_integration_id != null
}

/** Returns "Webhooks V2" for "webhooks-v2". */
export function humanizeKey(text: string | null | undefined): string {
  return (text ?? '').replace(/[_-]/g, ' ').replace(/(^|\s)\p{L}/gu, start => start.toUpperCase())
}

/** Converts HTML from the service to plain text with line breaks. */
export function convertHtmlToPlainText(html: string | null | undefined): string {
  const withBreaks = (html ?? '').replace(/<br\s*\/?>|<\/(p|div|li|h\d)>/gi, '\n$&')
  return new DOMParser().parseFromString(withBreaks, 'text/html').body.textContent.trim()
}

export function validateRemotePbxId(t: TFunction, text: string): string | undefined {
  return /^[a-z\d][a-z\d-]*[a-z\d]$/i.test(text) ? undefined : t('webhooks.common.remoteIdInvalid')
}

export function validateCallbackUrl(t: TFunction, text: string): string | undefined {
  if (!text.trim()) return t('webhooks.common.required')
  const address = URL.parse(text.trim())
  return address?.protocol === 'https:' && address.hostname ? undefined : t('webhooks.common.urlInvalid')
}

const IPV4 = /^(?:(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(?:\.(?!$)|$)){4}$/
const MAX_PORT = 65_535

/** Returns the error in a workstation's address. Valid are an IPv4 address with an optional port, and an empty text. */
export function validateWorkstationAddress(t: TFunction, text: string): string | undefined {
  if (!text) return undefined
  const [address = '', port, ...others] = text.split(':')
  if (others.length > 0 || !IPV4.test(address)) return t('webhooks.xlDent.addressInvalid')
  const isPort = port === undefined || (/^\d+$/.test(port) && Number(port) >= 1 && Number(port) <= MAX_PORT)
  return isPort ? undefined : t('webhooks.xlDent.portInvalid')
}
