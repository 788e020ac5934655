export const YES_NO_MENU_ITEMS = [
  { value: true, content: 'devices.common.yes' },
  { value: false, content: 'devices.common.no' },
]
