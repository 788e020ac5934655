import type { TFunction } from 'i18next'
import type { Integration } from '@/core/service/integrations'

/** The id of an integration is its kind. Those with settings of their own, and those that need no id. */
export const IntegrationKind = {
  Yapi: 2,
  Legwork: 4,
  XlDent: 5,
  WebhooksV2: 6,
  FlexDental: 8,
  Dolphin: 28,
} as const

const KINDS_WITHOUT_ID: readonly number[] = [
  IntegrationKind.Yapi,
  IntegrationKind.Legwork,
  IntegrationKind.FlexDental,
]

export function needsRemoteId({ id }: Integration): boolean {
  return !KINDS_WITHOUT_ID.includes(id)
}

export function isSetUp({ is_configured, pbx_integration_id }: Integration): boolean {
  return is_configured ?? pbx_integration_id != null
}

/** "webhooks-v2" reads "Webhooks V2". */
export function humanizeKey(text: string | null | undefined): string {
  return (text ?? '').replace(/[_-]/g, ' ').replace(/(^|\s)\p{L}/gu, start => start.toUpperCase())
}

/** What the service words as a page, as lines of plain text. */
export function toPlainText(html: string | null | undefined): string {
  const withBreaks = (html ?? '').replace(/<br\s*\/?>|<\/(p|div|li|h\d)>/gi, '\n$&')
  return new DOMParser().parseFromString(withBreaks, 'text/html').body.textContent.trim()
}

export function checkRemoteId(t: TFunction, text: string): string | undefined {
  return /^[a-z\d][a-z\d-]*[a-z\d]$/i.test(text) ? undefined : t('webhooks.common.remoteIdInvalid')
}

export function checkCallbackUrl(t: TFunction, text: string): string | undefined {
  if (!text.trim()) return t('webhooks.common.required')
  const address = URL.parse(text.trim())
  return address?.protocol === 'https:' && address.hostname ? undefined : t('webhooks.common.urlInvalid')
}

const IPV4 = /^(?:(?:25[0-5]|2[0-4]\d|1\d\d|[1-9]?\d)(?:\.(?!$)|$)){4}$/
const HIGHEST_PORT = 65_535

/** An address of a computer, with or without a port; none is one too. */
export function checkWorkstation(t: TFunction, text: string): string | undefined {
  if (!text) return undefined
  const [address = '', port, ...others] = text.split(':')
  if (others.length > 0 || !IPV4.test(address)) return t('webhooks.xlDent.addressInvalid')
  const isPort =
    port === undefined || (/^\d+$/.test(port) && Number(port) >= 1 && Number(port) <= HIGHEST_PORT)
  return isPort ? undefined : t('webhooks.xlDent.portInvalid')
}
