/*
 * Connects each system banner id to the component that renders it, so code that handles banners
 * can look them up without importing them one by one.
 */
import type { ComponentType } from 'react'
import { AppVersionBanner } from './app-version-banner'
import type { SystemBannerId, SystemBannerProps } from './banner-slots'
import { ClockSkewBanner } from './clock-skew-banner'
import { DesktopAppBanner } from './desktop-app-banner'
import { NotificationsBanner } from './notifications-banner'
import { UpdateBlockedBanner } from './update-blocked-banner'
import { UpdatePermissionBanner } from './update-permission-banner'
import { UpdateRequirementBanner } from './update-requirement-banner'

/**
 * The Record type makes the compiler reject a missing or unknown id, so a new id needs an entry
 * here.
 */
export const SYSTEM_BANNERS: Record<SystemBannerId, ComponentType<SystemBannerProps>> = {
  notifications: NotificationsBanner,
  appVersionOutOfDate: AppVersionBanner,
  desktopAppDetection: DesktopAppBanner,
  updateBlocked: UpdateBlockedBanner,
  updatePermission: UpdatePermissionBanner,
  clockSkew: ClockSkewBanner,
  updateRequirement: UpdateRequirementBanner,
}
