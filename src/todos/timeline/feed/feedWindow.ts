import type { LocalDay } from '../../../../common/types/stored';
import type { TimelineDayGroup } from '../model/timelineTimes';

export const FEED_PAGE_ITEMS = 120;

/** The newest whole days that fill a page, and all days from `keptDay` on. */
export function pickDrawnDays(
  groups: readonly TimelineDayGroup[],
  keptDay?: LocalDay,
): readonly TimelineDayGroup[] {
  let missing = FEED_PAGE_ITEMS;
  const pageStart = groups.findLastIndex(({ items }) => {
    missing -= items.length;
    return missing <= 0;
  });
  return groups.filter(({ key }, at) => at >= pageStart || (keptDay !== undefined && key >= keptDay));
}

/** The first day of the page before the drawn days. Nothing when all are drawn. */
export function findOlderPage(groups: readonly TimelineDayGroup[], drawnCount: number): LocalDay | undefined {
  return pickDrawnDays(groups.slice(0, groups.length - drawnCount))[0]?.key;
}
