import { redactUrlSecrets } from '@/core/logging/private-data'
import { getAppKind } from '@/core/platform/platform'
import type { Pbx } from '@/core/service/pbxes'
import type { UserRoles } from '@/core/service/users'
import type { SessionUser } from '@/core/session/jwt'
import type { PartnerKey } from '@/core/session/partner-key'

/** Returns the fields about the user that the support team sees. Unknown values are left out. */
export function buildSupportChatPrechatFields(
  sessionUser: SessionUser,
  pbx: Pbx,
  userRoles: UserRoles | undefined,
  partnerKey: PartnerKey,
  appVersion: string,
): Record<string, string> {
  const fields = {
    UserId: sessionUser.id,
    Username: sessionUser.username,
    UserEmail: sessionUser.email,
    FirstName: sessionUser.first_name,
    LastName: sessionUser.last_name,
    PbxId: pbx.id,
    PbxUuid: pbx.uuid,
    PbxName: pbx.name,
    VantriPlan: pbx.billing_info?.plan_name,
    Partner: partnerKey,
    UserRoles: userRoles?.roles
      ?.map(role => role.name)
      .filter(Boolean)
      .join(', '),
    IsStaff: userRoles?.is_staff && 'true',
    IsSuperuser: userRoles?.is_superuser && 'true',
    Channel: getAppKind(),
    AppVersion: appVersion,
    PageUrl: redactUrlSecrets(location.href),
  }
  return Object.fromEntries(
    Object.entries(fields).flatMap(([name, value]) => (value ? [[name, String(value)]] : [])),
  )
}
