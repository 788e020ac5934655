import { CalendarDays, Check } from 'lucide-react'
import { useEffect, useEffectEvent, useState } from 'react'
import { useTranslation } from 'react-i18next'
import { getToday } from '@/core/formats/dates'
import { IconButtonVariant } from '../button/icon-button'
import { ButtonVariant } from '../button/vantri-button'
import { IconMenuButton } from '../menu/icon-menu-button'
import { MenuButton } from '../menu/menu-button'
import { MenuListItem } from '../menu/menu-list-item'
import { MenuPlacement } from '../menu/popup'
import { DATE_RANGE_PRESETS, type DateTimeRange, findDateRangePresetName } from './date-range-presets'
import { DateTimeRangeModal } from './date-time-range-modal'
import { ReportingDateTimeRangeModal } from './reporting-date-time-range-modal'

const PRESETS = ['today', 'yesterday', 'last7Days', 'last14Days', 'last30Days'] as const
export const EXTENDED_DATE_RANGE_PRESET_NAMES = [...PRESETS, 'last60Days', 'last90Days'] as const
type Entry = (typeof EXTENDED_DATE_RANGE_PRESET_NAMES)[number] | 'customRange'

interface Selection {
  entry: Entry | undefined
  range: DateTimeRange
}

interface DateTimeRangeButtonProps {
  /** The range that the page applies. */
  dateTimeRange: DateTimeRange | undefined
  /**
   * Called with `isSelectedByUser` false if the user did not select the range: on mount, with today if there is no
   * range, and after `dateTimeRange` has changed.
   */
  onValueChange: (range: DateTimeRange, isSelectedByUser: boolean) => void
  /** Whether the range can be empty. If not, the default is today. */
  isOptional?: boolean
  /** Renders an icon button. */
  useQuickActionButton?: boolean
  /** Offers the last 60 and 90 days too. */
  useExtendedDates?: boolean
  menuPlacement?: MenuPlacement
  /** Whether custom ranges consist of whole days. */
  dateOnly?: boolean
  /** `report` is the style of the reporting dashboards. */
  appearance?: 'app' | 'report'
  /** The time zone of the range. The default is that of this computer. */
  timeZone?: string
}

export function DateTimeRangeButton({
  dateTimeRange,
  onValueChange,
  isOptional = false,
  useQuickActionButton = false,
  useExtendedDates = false,
  menuPlacement = MenuPlacement.BottomRight,
  dateOnly = false,
  appearance = 'app',
  timeZone,
}: DateTimeRangeButtonProps) {
  const { t } = useTranslation()
  const presets = useExtendedDates ? EXTENDED_DATE_RANGE_PRESET_NAMES : PRESETS
  const [isModalOpen, setIsModalOpen] = useState(false)
  const hasRange = Boolean(dateTimeRange?.after || dateTimeRange?.before)
  const [selection, setSelection] = useState<Selection>(() =>
    hasRange ? toSelection(dateTimeRange) : { entry: isOptional ? undefined : 'today', range: {} },
  )

  /** Returns a range with its menu entry. If the entry is a preset, the range is the exact one of the preset. */
  function toSelection(range: DateTimeRange = {}): Selection {
    const preset = findDateRangePresetName(range, presets, getToday(timeZone))
    return preset
      ? { entry: preset, range: DATE_RANGE_PRESETS[preset](getToday(timeZone)) }
      : { entry: 'customRange', range }
  }
  const apply = (next: Selection, isSelectedByUser: boolean) => {
    setSelection(next)
    onValueChange(next.range, isSelectedByUser)
  }
  const selectEntry = (entry: Entry) => {
    if (entry === 'customRange') setIsModalOpen(true)
    else apply({ entry, range: DATE_RANGE_PRESETS[entry](getToday(timeZone)) }, true)
  }

  const reportInitialRange = useEffectEvent(() => {
    if (isOptional && !hasRange) return
    apply(toSelection(hasRange ? dateTimeRange : DATE_RANGE_PRESETS.today(getToday(timeZone))), false)
  })
  const applyPageRange = useEffectEvent(() => {
    if (dateTimeRange && !DATE_RANGE_PRESETS.areEqual(dateTimeRange, selection.range)) {
      apply(toSelection(dateTimeRange), false)
    }
  })
  useEffect(() => reportInitialRange(), [])
  const [after, before] = [dateTimeRange?.after?.toString(), dateTimeRange?.before?.toString()]
  // biome-ignore lint/correctness/useExhaustiveDependencies: the page may pass the same range as a new object
  useEffect(() => applyPageRange(), [after, before])

  const entries: Entry[] = [...presets, 'customRange']
  const items = entries.map(entry => {
    const label = t(`dateDropdown.${entry}`)
    const isSelected = entry === selection.entry
    return {
      value: entry,
      buttonLabel: label,
      content: isSelected ? <MenuListItem primaryText={label} rightContent={<Check size={16} />} /> : label,
    }
  })
  const formatBound = (bound: 'after' | 'before') => {
    const time = selection.range[bound]?.toDate('UTC')
    const inUtc = { timeZone: 'UTC' }
    const date = dateOnly
      ? time?.toLocaleDateString(undefined, inUtc)
      : time?.toLocaleString(undefined, inUtc)
    return date && <div>{t(`dateTimeRange.${bound}`, { date })}</div>
  }
  const { after: from, before: until } = selection.range
  const summary =
    from || until ? (
      <>
        {formatBound('after')}
        {formatBound('before')}
      </>
    ) : (
      t('dateTimeRange.selectDateRange')
    )
  const menu = {
    items,
    selectedIndex: selection.entry ? entries.indexOf(selection.entry) : -1,
    onSelect: selectEntry,
    menuOptions: { width: '18.75rem', maxHeight: '35vh', placement: menuPlacement },
  }
  const RangeModal = appearance === 'report' ? ReportingDateTimeRangeModal : DateTimeRangeModal
  return (
    <>
      {useQuickActionButton ? (
        <IconMenuButton
          {...menu}
          icon={CalendarDays}
          variant={IconButtonVariant.Default_200}
          ariaLabel={t('dateTimeRange.selectDateRange')}
          tooltipText={
            <>
              {selection.entry && <div>{t(`dateDropdown.${selection.entry}`)}</div>}
              {summary}
            </>
          }
        />
      ) : (
        <MenuButton
          {...menu}
          appearance={appearance}
          leftIcon={CalendarDays}
          variant={ButtonVariant.Default_200}
          placeholder={t('dateTimeRange.buttonPlaceholder')}
          tooltipLabel={summary}
        />
      )}
      <RangeModal
        isOpen={isModalOpen}
        dateTimeRange={selection.range}
        dateOnly={dateOnly}
        timeZone={timeZone}
        onClose={() => setIsModalOpen(false)}
        onSet={range => apply(toSelection(range), true)}
      />
    </>
  )
}
