import { useUserPbxList } from '../pbx-choice/user-pbx-list'

/** The user may reach more than the one PBX. */
export function useCanSwitchPbx(): boolean {
  const { data } = useUserPbxList({ limit: 1 })
  return data !== undefined && data.count > 1
}
