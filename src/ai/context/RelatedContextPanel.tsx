/*
 * Shows what is related to one note in a section that can be folded. The outer component settles
 * the notes and the id, from its props or else from the store, and draws nothing when the note
 * isn't found. The inner one can therefore count on a note in its hooks; it gathers the clues and
 * decides on header and body.
 */
import Box from '@mui/material/Box';
import Collapse from '@mui/material/Collapse';
import { useContext } from 'react';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { StandaloneContext } from '../../store/standaloneContext';
import { useStore } from '../../store/useStore';
import { thinScrollbarSx } from '../../ui/styles/scrollbars';
import { findNoteById } from '../../utils/notes/noteLookup';
import { ClueSections } from './panel/ClueSections';
import { CluesHeader } from './panel/CluesHeader';
import { useClues } from './panel/useClues';
import { useExpanded } from './panel/useExpanded';

/** The page's store stands in for what is left out. */
interface RelatedContextPanelProps {
  /** It is a section of something else. */
  readonly embedded?: boolean;
  /**
   * Opens the body whatever the user has folded, and leaves the header without its toggle.
   */
  readonly forceExpanded?: boolean;
  readonly notes?: readonly PageNote[];
  readonly selectedNoteId?: number | null;
  readonly onSelectNote?: (id: number) => void;
  readonly onOpenTodo?: (view: 'todo') => void;
  /** Those that are shown beside it anyway. */
  readonly excludeTodos?: readonly TodoRecord[];
}

/** The notes, todos and memories that seem to belong to a note. No model is asked. */
export function RelatedContextPanel(props: RelatedContextPanelProps) {
  const notes = useStore((state) => props.notes ?? state.notes);
  // Null falls back to the selection of the store, just as a missing id does.
  const noteId = useStore((state) => props.selectedNoteId ?? state.selectedNoteId);
  const note = findNoteById(notes, noteId);
  // The settled notes stand after the spread, so that they replace a missing value from the props.
  return note && <Panel {...props} notes={notes} note={note} />;
}

interface PanelProps extends RelatedContextPanelProps {
  readonly note: PageNote;
  readonly notes: readonly PageNote[];
}

function Panel({ embedded, forceExpanded = false, note, notes, excludeTodos, ...handlers }: PanelProps) {
  const [isExpanded, toggle] = useExpanded();
  const isOpen = forceExpanded || isExpanded;
  const clues = useClues({ note, notes, excludeTodos, isOpen });
  const isMainWindow = useContext(StandaloneContext) === null;
  // Embedded and forced open, it has no header. With no clues either, only a border and the empty
  // message would be left, so it draws nothing.
  const isBare = embedded && forceExpanded;
  // Must stay below the hooks, which React needs in the same order at each render.
  if (isBare && clues.count === 0) return null;

  // The actions are only read here, without subscribing to the store.
  const { setSelectedNoteId, setCurrentView } = useStore.getState();
  const { onSelectNote = setSelectedNoteId, onOpenTodo = setCurrentView } = handlers;
  const openTodos = isMainWindow ? () => onOpenTodo('todo') : undefined;
  return (
    <Box sx={{ borderTop: 1, borderColor: 'divider' }}>
      {!isBare && <CluesHeader clues={clues} isOpen={isOpen} onToggle={forceExpanded ? undefined : toggle} />}
      <Collapse in={isOpen} timeout={160} unmountOnExit>
        <Box sx={bodySx} style={{ maxHeight: embedded ? 280 : '38vh' }}>
          {clues.count === 0 && !clues.isLoading && (
            <Box sx={{ padding: '4px 16px 12px', fontSize: '12.5px', color: 'text.secondary' }}>
              没有足够明确的标签、标题或关键词关联，暂不推荐。
            </Box>
          )}
          <ClueSections clues={clues} onSelectNote={onSelectNote} onOpenTodos={openTodos} />
        </Box>
      </Collapse>
    </Box>
  );
}

/**
 * The spread comes first, so that the values after it win over the shared style.
 */
const bodySx = { ...thinScrollbarSx, scrollbarGutter: 'auto', overflowY: 'auto' } as const;
