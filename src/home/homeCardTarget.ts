/*
 * Maps the id of a built-in card to the view that a click opens, with a filter where the view
 * takes one. An id that isn't built in and a card without a target both give null, so callers
 * can't tell the two apart.
 */
import { type CardTarget, type HomeCardId, isHomeCardId } from '../../common/types/widgets/desktopCard';

const NOTES: CardTarget = { view: 'notes' };

/**
 * The Record asks for an entry for each HomeCardId, so a new id doesn't compile until its target,
 * or null, is written here.
 */
const TARGETS: Readonly<Record<HomeCardId, CardTarget | null>> = {
  'quick-note': null,
  'todo-rate': { view: 'todo', filterBy: 'today' },
  'todo-today': { view: 'todo', filterBy: 'today' },
  upcoming: { view: 'todo', filterBy: 'all' },
  'recent-notes': NOTES,
  'todo-overdue': { view: 'todo', filterBy: 'overdue' },
  'notes-overview': NOTES,
  focus: { view: 'todo', filterBy: 'all' },
  heatmap: { view: 'timeline' },
  'top-words': NOTES,
  plugins: { view: 'plugins', pluginStore: true },
  'recent-clips': NOTES,
  'pinned-notes': NOTES,
  review: null,
  tags: NOTES,
};

/** What a click on a built-in card opens. */
export function homeCardTarget(id: string): CardTarget | null {
  return isHomeCardId(id) ? TARGETS[id] : null;
}
