/*
 * Narrows the timeline's items to those that pass the filter, and tells whether a filter differs
 * from the plain view. The cheap checks of time, type, tags and mode run first, and only what is
 * left gets searched. Query and items pass through the same folding, and the text of an item is
 * kept per object, so a changed item must be a new object.
 */
import { startOfDay } from 'date-fns';
import { DAY_MS } from '../../../../common/durations';
import { findWholeOrWords, plainBlanks } from '../../../../common/searchWords';
import { shapeTexts } from '../../../../common/shapeTexts';
import { normalizeTimelineTypes, type TimelineFilter } from '../../../store/main/timelineFilter';
import { descriptionLines } from './noteMedia';
import { readScene } from './summarizeWhiteboardContent';
import { hasMedia, hasOwnTag, type TimelineItem } from './timelineItem';

const QUICK_MODES: Readonly<Record<string, (item: TimelineItem) => boolean>> = {
  open: (item) => item.type === 'todo' && !item.done,
  media: hasMedia,
  inbox: (item) => !hasOwnTag(item),
};

export function filterItems(
  items: readonly TimelineItem[],
  filter: TimelineFilter,
  now = Date.now(),
): readonly TimelineItem[] {
  const types = normalizeTimelineTypes(filter.types);
  const search = toSearchText(filter.search.trim());
  const [from, to] = timeSpanOf(filter.dateRange, now);
  const until = filter.showFuture ? to : now;
  // A mode that isn't in the table, such as "all", lets every item through.
  const fitsQuickMode = QUICK_MODES[filter.quickMode] ?? (() => true);
  const isLeftOut = (item: TimelineItem) => item.type === 'todo' && item.done && !filter.showCompleted;

  const fitting = items.filter(
    (item) =>
      item.time >= from &&
      // A note can only be later by the clock of another computer.
      item.time <= (item.type === 'todo' ? until : to) &&
      types.includes(item.type) &&
      !isLeftOut(item) &&
      (filter.tags.length === 0 || item.tags.some((tag) => filter.tags.includes(tag))) &&
      fitsQuickMode(item),
  );
  if (search === '') return fitting;
  // An item must contain every text of the list, but each may stand anywhere in it: "#工作 plan"
  // finds a note whose tag comes after its text.
  return findWholeOrWords(search, (texts) =>
    fitting.filter((item) => texts.every((text) => searchTextOf(item).includes(text))),
  );
}

export function isFilterActive(filter: TimelineFilter): boolean {
  return (
    filter.search.trim() !== '' ||
    filter.tags.length > 0 ||
    filter.dateRange !== 'all' ||
    normalizeTimelineTypes(filter.types).length < 3 ||
    !filter.showCompleted ||
    filter.showFuture ||
    (filter.quickMode || 'all') !== 'all'
  );
}

/** A week and a month are counted back from now; they aren't those of the calendar. */
function timeSpanOf(range: TimelineFilter['dateRange'], now: number): readonly [from: number, to: number] {
  if (range === 'today') return [startOfDay(now).getTime(), now + DAY_MS];
  if (range === 'week') return [now - 7 * DAY_MS, Number.POSITIVE_INFINITY];
  if (range === 'month') return [now - 30 * DAY_MS, Number.POSITIVE_INFINITY];
  return [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY];
}

/** Made at the first key of a search, and kept for the following ones. */
const searchTexts = new WeakMap<TimelineItem, string>();

function searchTextOf(item: TimelineItem): string {
  const text =
    searchTexts.get(item) ??
    toSearchText(
      [item.title, ...wordsOf(item), item.badges.join(' '), item.tags.map((tag) => `#${tag}`).join(' ')].join(
        '\n',
      ),
    );
  searchTexts.set(item, text);
  return text;
}

/** Chinese keyboards write the sign of tags wide. */
function toSearchText(text: string): string {
  return plainBlanks(text).toLowerCase().replaceAll('＃', '#');
}

/** All that its bubble shows or stands for. Of a whiteboard it quotes the first words. */
function wordsOf(item: TimelineItem): readonly string[] {
  // The body leaves out a line that is just a local link; descriptionLines brings in its label for
  // the search.
  if (item.type === 'todo') return [item.body, descriptionLines(item.fullBody), ...item.subtasks];
  const labels = [...item.files, ...item.references].map(({ label }) => label);
  const board = item.type === 'whiteboard' ? shapeTexts(readScene(item.raw.content).elements) : '';
  return [item.fullBody || item.body, board, ...item.mediaNames, ...labels];
}
