/*
 * Gathers the figures for the built-in cards from the store and from three requests.
 * `askForCardData` can start a load ahead of the first render; the hook takes up that answer if it
 * is there, and still loads by itself once mounted. A load yields only the fields it obtained,
 * which are merged over the known ones, so a failure leaves older figures standing. Note counts
 * follow the store directly, while the heatmap and the top words wait until they are read.
 */
import { useCallback, useEffect, useMemo, useRef, useState } from 'react';
import { isRecord } from '../../../common/isRecord';
import type { NoteActivityCounts, PageNote } from '../../../common/types/notes/note';
import type { PluginSnapshot } from '../../../common/types/plugins/plugin';
import type { TodoStats } from '../../../common/types/todos/todo';
import { getNoteActivityHeatmapApi } from '../../api/notes';
import { listInstalledPlugins } from '../../api/plugins';
import { fetchTodoStats } from '../../api/todos';
import { useStore } from '../../store/useStore';
import { EarlyAnswer } from '../../utils/EarlyAnswer';
import { gatherCalls } from '../../utils/time/gatherCalls';
import { countFromNotes, HEATMAP_DAYS, type HeatmapDay, listHeatmapDays } from './heatmap';
import { countNotes, type NoteStats } from './noteSelections';
import { onFirstUse } from './remembered';
import { findTopWords, type WordCount } from './topWords';

export type HomeTodoStats = Omit<TodoStats, 'deleted'>;

export interface HomeCardData {
  /** Only the first load counts: later ones leave the figures in place until new ones are there. */
  readonly loading: boolean;
  readonly error: unknown;
  readonly todoStatsDisplay: HomeTodoStats;
  readonly refreshTodoStats: () => Promise<void>;
  readonly installedPlugins: readonly PluginSnapshot[];
  readonly noteStats: NoteStats;
  readonly heatmapDays: readonly HeatmapDay[];
  readonly topWords: readonly WordCount[];
  readonly notes: readonly PageNote[];
  readonly refreshKey: number;
}

interface Loaded extends Pick<HomeCardData, 'loading' | 'error' | 'todoStatsDisplay' | 'installedPlugins'> {
  readonly activity?: NoteActivityCounts;
}

export const EMPTY_STATS_RECORD: HomeTodoStats = {
  total: 0,
  completed: 0,
  pending: 0,
  overdue: 0,
  dueToday: 0,
  completedOnTime: 0,
  completedWithDueDate: 0,
  onTimeRate: 0,
  todayCompleted: 0,
  todayWorkload: 0,
  todayCompletionRate: null,
  totalFocusTime: 0,
  todayFocusTime: 0,
  weekFocusTime: 0,
  monthFocusTime: 0,
};

const NOTHING_LOADED: Loaded = {
  loading: true,
  error: null,
  todoStatsDisplay: EMPTY_STATS_RECORD,
  installedPlugins: [],
};

const early = new EarlyAnswer<void, Partial<Loaded>>(() => load());

/** Before the page is drawn. */
export const askForCardData = () => early.ask();

/** What the built-in cards show. It is loaded anew for each value of `refreshKey`. */
export function useHomeCardData({ refreshKey = 0 }: { readonly refreshKey?: number } = {}): HomeCardData {
  const notes = useStore((state) => state.notes);
  const trashed = useStore((state) => state.trashNotes.length);
  const [loaded, refreshTodoStats] = useLoaded(refreshKey, notes);
  // Reading every note takes its time, which a page without that card must not spend.
  const getTopWords = useMemo(() => onFirstUse(() => findTopWords(notes)), [notes]);
  // Until the activity has arrived, or when it can't be had, the heatmap is counted from the notes
  // at hand.
  const source = loaded.activity ?? notes;
  const getHeatmapDays = useMemo(
    () => onFirstUse(() => listHeatmapDays(isNoteList(source) ? countFromNotes(source) : source, new Date())),
    [source],
  );
  const noteStats = useMemo(() => countNotes(notes, trashed), [notes, trashed]);

  return {
    ...loaded,
    refreshTodoStats,
    noteStats,
    notes,
    refreshKey,
    // A getter, so that the work waits for a card that reads it; spreading the returned object
    // would run it at once.
    get heatmapDays() {
      return getHeatmapDays();
    },
    get topWords() {
      return getTopWords();
    },
  };
}

/**
 * `Array.isArray` alone doesn't rule out a readonly array in its false branch, so the type needs a
 * guard of its own.
 */
function isNoteList(source: NoteActivityCounts | readonly PageNote[]): source is readonly PageNote[] {
  return Array.isArray(source);
}

function useLoaded(refreshKey: number, notes: readonly PageNote[]) {
  // An early answer brings `loading: false` with it, so the first drawing can already show
  // figures.
  const [loaded, setLoaded] = useState<Loaded>(() => ({ ...NOTHING_LOADED, ...early.find() }));
  const write = useCallback((news: Partial<Loaded>) => setLoaded((known) => ({ ...known, ...news })), []);

  useEffect(() => {
    const run = new AbortController();
    void load(run.signal).then((news) => {
      // A load overtaken by a new `refreshKey`, or by unmounting, must not write over newer
      // figures.
      if (!run.signal.aborted) write(news);
    });
    void useStore.getState().loadTrash();
    return () => run.abort();
  }, [refreshKey, write]);

  // Notes are written on the page itself, too. The first list has been counted by the load.
  const counted = useRef(notes);
  // A failure here is only logged: `error` stays as the last full load left it.
  const countAgain = useMemo(
    () => gatherCalls(() => void loadActivity().then(write, reportFailure)),
    [write],
  );
  useEffect(() => countAgain.cancel, [countAgain]);
  useEffect(() => {
    if (notes !== counted.current) countAgain();
    counted.current = notes;
  }, [notes, countAgain]);

  const refreshTodoStats = useCallback(async () => {
    try {
      const stats = await fetchTodoStats();
      // An answer that isn't an object leaves the shown figures alone; fields that an object lacks
      // take their empty values.
      if (isRecord(stats)) write({ todoStatsDisplay: { ...EMPTY_STATS_RECORD, ...stats } });
    } catch (error) {
      console.error('[首页] 刷新待办统计失败:', error);
    }
  }, [write]);
  return [loaded, refreshTodoStats] as const;
}

/** After a failure, what was not reached is left out. */
async function load(stale?: AbortSignal): Promise<Partial<Loaded>> {
  // Set before anything is asked, so that a failed load also ends `loading`, and a successful one
  // clears the error of the load before.
  let news: Partial<Loaded> = { loading: false, error: null };
  try {
    const stats = await fetchTodoStats();
    // An aborted run spares the two requests that are left.
    if (stale?.aborted) return {};
    // Spreading `false` adds nothing, so an unusable answer gives the empty record here.
    news = { ...news, todoStatsDisplay: { ...EMPTY_STATS_RECORD, ...(isRecord(stats) && stats) } };
    // Asked one after the other: if this fails, the stats above are kept and the activity isn't
    // asked for.
    const installedPlugins = await listInstalledPlugins();
    if (Array.isArray(installedPlugins)) news = { ...news, installedPlugins };
    news = { ...news, ...(await loadActivity()) };
  } catch (error) {
    reportFailure(error);
    news = { ...news, error };
  }
  return news;
}

async function loadActivity(): Promise<Pick<Loaded, 'activity'>> {
  // An answer that isn't an object gives no `activity` key at all, so merging keeps the counts
  // known before.
  const activity = await getNoteActivityHeatmapApi(HEATMAP_DAYS);
  return isRecord(activity) ? { activity } : {};
}

function reportFailure(error: unknown): void {
  console.error('[首页] 加载统计数据失败:', error);
}
