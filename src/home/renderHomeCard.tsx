/*
 * Turns the id of a built-in card into its component and hands it the parts of the shared data
 * that it draws from. The caller loads the data once for all cards and says what opening one does;
 * the table only connects the two. Widget instances are not drawn here.
 */
import type { ReactNode } from 'react';
import { type HomeCardId, isHomeCardId } from '../../common/types/widgets/desktopCard';
import { FocusTimeCard, NotesOverviewCard, OverdueTodosCard, TodoRateCard } from './cards/figureCards';
import { NoteHeatmapCard } from './cards/NoteHeatmapCard';
import { PinnedNotesCard, RecentClipsCard, RecentNotesCard } from './cards/noteListCards';
import { PluginsCard } from './cards/PluginsCard';
import { QuickNoteCard } from './cards/QuickNoteCard';
import { ReviewCard } from './cards/ReviewCard';
import { TopTagsCard, TopWordsCard } from './cards/searchCards';
import { TodayTodosCard } from './cards/TodayTodosCard';
import { UpcomingCard } from './cards/UpcomingCard';
import type { HomeCardData } from './data/useHomeCardData';

/**
 * Each HomeCardId needs an entry, or this doesn't compile. An entry may ignore its arguments:
 * 'quick-note' and 'review' take neither data nor open, and homeCardTarget has no target for these
 * two either.
 */
const BODIES: Readonly<Record<HomeCardId, (data: HomeCardData, open?: () => void) => ReactNode>> = {
  'quick-note': () => <QuickNoteCard />,
  'todo-rate': (data, open) => <TodoRateCard stats={data.todoStatsDisplay} onOpen={open} />,
  'todo-today': (data, open) => (
    <TodayTodosCard onOpen={open} onChanged={data.refreshTodoStats} refreshKey={data.refreshKey} />
  ),
  upcoming: (data, open) => <UpcomingCard onOpen={open} refreshKey={data.refreshKey} />,
  'recent-notes': (_data, open) => <RecentNotesCard onOpen={open} />,
  'todo-overdue': (data, open) => <OverdueTodosCard stats={data.todoStatsDisplay} onOpen={open} />,
  'notes-overview': (data, open) => <NotesOverviewCard noteStats={data.noteStats} onOpen={open} />,
  focus: (data, open) => <FocusTimeCard stats={data.todoStatsDisplay} onOpen={open} />,
  heatmap: (data, open) => <NoteHeatmapCard days={data.heatmapDays} notes={data.notes} onOpen={open} />,
  'top-words': (data, open) => <TopWordsCard words={data.topWords} onOpen={open} />,
  plugins: (data, open) => <PluginsCard plugins={data.installedPlugins} onOpen={open} />,
  'recent-clips': (_data, open) => <RecentClipsCard onOpen={open} />,
  'pinned-notes': (_data, open) => <PinnedNotesCard onOpen={open} />,
  review: () => <ReviewCard />,
  tags: (_data, open) => <TopTagsCard onOpen={open} />,
};

/** The body of a built-in card, on the home page or on the desktop; nothing for an id that names none. */
export function renderHomeCard(id: string, data: HomeCardData, open?: () => void): ReactNode {
  // The guard must come before the lookup: it narrows the string to a key of the table, and
  // without it an unknown id would call undefined.
  return isHomeCardId(id) ? BODIES[id](data, open) : null;
}
