export const YES_OR_NO = [
  { value: true, content: 'devices.common.yes' },
  { value: false, content: 'devices.common.no' },
]
