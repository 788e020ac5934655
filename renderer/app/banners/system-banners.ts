import type { ComponentType } from 'react'
import type { SystemBannerId, SystemBannerProps } from './banner-slots'
import { ClockSkewBanner } from './clock-skew-banner'

export const SYSTEM_BANNERS: Partial<Record<SystemBannerId, ComponentType<SystemBannerProps>>> = {
  clockSkew: ClockSkewBanner,
}
