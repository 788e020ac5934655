import type { Pbx } from '@/core/service/pbxes'

/** Returns whether the PBX belongs to a hotel. */
export function isHospitalityPbx(pbx: Pick<Pbx, 'industry_type'> | undefined): boolean {
  // The service may send a number here.
  return String(pbx?.industry_type).trim().toLowerCase() === 'hospitality'
}
