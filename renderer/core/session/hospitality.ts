import type { Pbx } from '@/core/service/pbxes'

/** Whether the phones of this PBX stand in a hotel. */
export function isHospitalityPbx(pbx: Pick<Pbx, 'industry_type'> | undefined): boolean {
  // The service has sent a number here.
  return String(pbx?.industry_type).trim().toLowerCase() === 'hospitality'
}
