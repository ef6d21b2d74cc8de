/*
 * Keeps what the timeline shows: search text, types, tags, range and a few switches. Changes go
 * through one local function that hands the present filter to a callback and lays the answer over
 * it. Toggling a type first cleans the stored list, as plugins can put other values there, and
 * refuses to leave it empty.
 */
import type { Slice } from './slice';

type TimelineType = (typeof TYPES)[number];

export interface TimelineFilter {
  readonly search: string;
  /** Never empty. */
  readonly types: readonly TimelineType[];
  readonly tags: readonly string[];
  readonly dateRange: 'all' | 'today' | 'week' | 'month';
  readonly showCompleted: boolean;
  readonly showFuture: boolean;
  readonly quickMode: 'all' | 'open' | 'media' | 'inbox';
}

export interface TimelineFilterSlice {
  readonly timelineFilter: TimelineFilter;

  setTimelineFilter(
    change: Partial<TimelineFilter> | ((filter: TimelineFilter) => Partial<TimelineFilter>),
  ): void;
  toggleTimelineType(type: TimelineType): void;
  toggleTimelineTag(tag: string): void;
  resetTimelineFilter(): void;
}

export const TIMELINE_RANGE_OPTIONS = [
  { value: 'all', label: '全部' },
  { value: 'today', label: '今天' },
  { value: 'week', label: '本周' },
  { value: 'month', label: '本月' },
] as const;

/**
 * The order matters: cleaned lists follow it, whatever order they were given in.
 */
const TYPES = ['note', 'whiteboard', 'todo'] as const;

const EVERYTHING: TimelineFilter = {
  search: '',
  types: TYPES,
  tags: [],
  dateRange: 'all',
  showCompleted: true,
  showFuture: false,
  quickMode: 'all',
};

export const createTimelineFilter: Slice<TimelineFilterSlice> = (set) => {
  // The callback gets the filter from inside the updater, so toggles in quick succession build on
  // each other.
  const change = (next: (filter: TimelineFilter) => Partial<TimelineFilter>) =>
    set(({ timelineFilter }) => ({ timelineFilter: { ...timelineFilter, ...next(timelineFilter) } }));

  return {
    timelineFilter: EVERYTHING,
    setTimelineFilter: (next) => change(typeof next === 'function' ? next : () => next),
    toggleTimelineType: (type) => change(({ types }) => ({ types: toggleType(types, type) })),
    toggleTimelineTag: (tag) => change(({ tags }) => ({ tags: toggle(tags, tag) })),
    // Names all fields, so nothing of the present filter shows through.
    resetTimelineFilter: () => change(() => EVERYTHING),
  };
};

/** The last type can't be switched off. */
function toggleType(types: unknown, type: TimelineType): readonly TimelineType[] {
  const shown = normalizeTimelineTypes(types);
  const toggled = toggle(shown, type);
  // Falls back to the cleaned list, not the given one: ['voice'] without "note" stays ['note'].
  return toggled.length > 0 ? toggled : shown;
}

/** Plugins may still set "voice", which was a type of its own before recordings became notes. */
export function normalizeTimelineTypes(types: unknown): readonly TimelineType[] {
  const given: readonly unknown[] = Array.isArray(types) ? types : [];
  const hasVoice = given.includes('voice');
  if (hasVoice && given.includes('note') && given.includes('todo')) return TYPES;
  const known = TYPES.filter((type) => given.includes(type) || (type === 'note' && hasVoice));
  return known.length > 0 ? known : TYPES;
}

/**
 * Removes all copies of an item that is there, or adds a missing one at the end; the given list
 * stays unchanged.
 */
function toggle<Item>(items: readonly Item[], item: Item): readonly Item[] {
  return items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
}
