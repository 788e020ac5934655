// The pages of the administration. Its menu decides who may open which section.
import type { ComponentType } from 'react'
import { Navigate, type RouteObject, useLocation } from 'react-router'
import { adminSectionPath, getAdminSection } from '@/admin/admin-sections'
import { errorBoundaryRouteOptions, fetchPage } from './lazy-page'

function page(path: string, load: () => Promise<ComponentType>): RouteObject {
  return { path, ...fetchPage(load) }
}

/** Redirects an unknown address to the start of its section. */
function SectionStart() {
  return <Navigate to={adminSectionPath(getAdminSection(useLocation().pathname))} replace />
}

export const adminRoutes: RouteObject[] = [
  page('devices', async () => (await import('@/admin/devices/devices-page')).DevicesPage),
  page('devices/new', async () => (await import('@/admin/devices/device-pages')).NewDevicePage),
  page('devices/:deviceId', async () => (await import('@/admin/devices/device-pages')).DevicePage),
  page('extensions', async () => (await import('@/admin/extensions/extensions-page')).ExtensionsPage),
  page(
    'extensions/:type/:extensionId',
    async () => (await import('@/admin/extensions/extension-page')).ExtensionPage,
  ),
  page('integrations', async () => (await import('@/admin/integrations/integrations-page')).IntegrationsPage),
  page(
    'integrations/:integrationId',
    async () => (await import('@/admin/integrations/integration-page')).IntegrationPage,
  ),
  page('locations', async () => (await import('@/admin/locations/locations-page')).LocationsPage),
  page(
    'messaging-groups',
    async () => (await import('@/admin/messaging-groups/messaging-groups-page')).MessagingGroupsPage,
  ),
  page(
    'messaging-groups/:groupId',
    async () => (await import('@/admin/messaging-groups/messaging-group-page')).MessagingGroupPage,
  ),
  page('music-on-hold', async () => (await import('@/admin/music-on-hold/playlists-page')).PlaylistsPage),
  page(
    'music-on-hold/:playlistId',
    async () => (await import('@/admin/music-on-hold/playlist-page')).PlaylistPage,
  ),
  page(
    'phone-numbers',
    async () => (await import('@/admin/phone-numbers/phone-numbers-page')).PhoneNumbersPage,
  ),
  page(
    'phone-numbers/:phoneNumberId',
    async () => (await import('@/admin/phone-numbers/phone-number-page')).PhoneNumberPage,
  ),
  page('sound-clips', async () => (await import('@/admin/sound-clips/sound-clips-page')).SoundClipsPage),
  page('sound-clips/new', async () => (await import('@/admin/sound-clips/sound-clip-page')).NewSoundClipPage),
  page(
    'sound-clips/:soundClipId',
    async () => (await import('@/admin/sound-clips/sound-clip-page')).SoundClipPage,
  ),
  page('pbx-settings', async () => (await import('@/admin/pbx-settings/pbx-settings-page')).PbxSettingsPage),
  page(
    'system-settings',
    async () => (await import('@/admin/system-settings/system-settings-page')).SystemSettingsPage,
  ),
  page('schedules', async () => (await import('@/admin/schedules/schedules-page')).SchedulesPage),
  page('schedules/:id', async () => (await import('@/admin/schedules/schedule-page')).SchedulePage),
  page('switchboards', async () => (await import('@/admin/switchboards/switchboards-page')).SwitchboardsPage),
  page(
    'switchboards/:extensionDialPlan',
    async () => (await import('@/admin/switchboards/switchboard-page')).SwitchboardPage,
  ),
  page('users/:userId?', async () => (await import('@/admin/users/users-page')).UsersPage),
  page('user-groups', async () => (await import('@/admin/user-groups/user-groups-page')).UserGroupsPage),
  page('user-groups/add', async () => (await import('@/admin/user-groups/user-group-page')).NewUserGroupPage),
  page(
    'user-groups/:userGroupId/edit',
    async () => (await import('@/admin/user-groups/user-group-page')).UserGroupPage,
  ),
  page('api-access', async () => (await import('@/admin/api-access/api-access-page')).ApiAccessPage),
  { path: '*', element: <SectionStart />, ...errorBoundaryRouteOptions },
]
