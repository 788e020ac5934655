// The form as it would be saved: what somebody has chosen, and all that follows from it.
import type { Directory } from '@/core/service/devices'
import type { DeviceModel } from '../device-queries'
import { resolveExtensions } from '../key-layout'
import { settleModel } from './device-model-rules'
import { type Colleagues, proposeLabel, settleLine } from './device-owner-rules'
import type { DeviceValues, SettledValues } from './device-values'

/** Nothing stands for what the service hasn't told yet, and then nothing follows from it. */
export interface Surroundings extends Colleagues {
  models: readonly DeviceModel[] | undefined
  directories: readonly Directory[] | undefined
  extensionIds: ReadonlySet<number> | undefined
}

export function settleDevice(values: DeviceValues, surroundings: Surroundings): SettledValues {
  const { assigned_user, corporate_directory, station_label } = values
  const { models, lines, directories, extensionIds } = surroundings
  const primary_extension = settleLine(values.primary_extension, assigned_user, lines)
  return {
    ...values,
    ...settleModel(
      values,
      models?.find(({ id }) => id === values.device_model),
    ),
    primary_extension,
    corporate_directory: corporate_directory || (directories?.[0]?.id ?? ''),
    buttons: resolveExtensions(values.buttons, extensionIds),
    station_label: station_label ?? proposeLabel(surroundings, assigned_user, primary_extension),
  }
}

/** Another user or line: a name that went by the former ones goes by the new ones. */
export function chooseOwner(
  change: Partial<Pick<DeviceValues, 'assigned_user' | 'primary_extension'>>,
  { station_label, assigned_user, primary_extension }: SettledValues,
  colleagues: Colleagues,
): Partial<DeviceValues> {
  const wasProposed = station_label === proposeLabel(colleagues, assigned_user, primary_extension)
  return {
    // Not the one that this user had when they were chosen before.
    primary_extension: settleLine(primary_extension, change.assigned_user ?? assigned_user, colleagues.lines),
    ...change,
    ...((wasProposed || station_label.trim() === '') && { station_label: null }),
  }
}
