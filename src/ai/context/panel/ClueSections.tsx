import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import { inOneLine } from '../../../../common/cutText';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { CountedSection, noteRowSx } from '../../../ui/lists/CountedSection';
import { stripMarkdownToPreviewText } from '../../../utils/previews/previewText';
import { clipWithEllipsis } from '../contextText';
import { todoDueStatus } from '../contextTodos';
import { describeRelation, joinParts } from './clueTexts';
import type { Clues } from './useClues';

interface ClueSectionsProps {
  readonly clues: Clues;
  readonly onSelectNote: (id: number) => void;
  /** Without it the todos lead nowhere. */
  readonly onOpenTodos?: () => void;
}

/**
 * Excerpts arrive with up to 420 characters of Markdown. The markup is stripped before this cut,
 * so it doesn't use up any of the 56.
 */
const EXCERPT_CHARS = 56;
const MEMORY_CHARS = 88;

/**
 * A title that is null, or empty once it is put on one line, is shown as 未命名, so the row always
 * has something to click on.
 */
export function ClueSections({
  clues: { notes, todos, memories },
  onSelectNote,
  onOpenTodos,
}: ClueSectionsProps) {
  return (
    <>
      <CountedSection title="相关笔记" count={notes.length} sx={sectionSx}>
        {notes.map((note) => (
          <ButtonBase key={note.id} onClick={() => onSelectNote(note.id)} sx={noteRowSx}>
            <div>{inOneLine(note.title ?? '') || '未命名'}</div>
            <small>{describeRelation(note)}</small>
            <small>{clipWithEllipsis(stripMarkdownToPreviewText(note.excerpt), EXCERPT_CHARS)}</small>
          </ButtonBase>
        ))}
      </CountedSection>
      <CountedSection title="相关待办" count={todos.length} sx={sectionSx}>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', padding: '2px 8px' }}>
          {todos.map((todo) => (
            <TodoChip key={todo.id} todo={todo} onClick={onOpenTodos} />
          ))}
        </Box>
      </CountedSection>
      <CountedSection title="相关记忆" count={memories.length} sx={sectionSx}>
        {memories.map(({ id, content, stalenessLabel }) => (
          <Box key={id} sx={{ padding: '3px 8px', fontSize: '12.5px', overflowWrap: 'anywhere' }}>
            {joinParts([clipWithEllipsis(content, MEMORY_CHARS), stalenessLabel])}
          </Box>
        ))}
      </CountedSection>
    </>
  );
}

function TodoChip({ todo, onClick }: { readonly todo: TodoRecord; readonly onClick?: () => void }) {
  const { label, isOverdue, isDueToday } = todoDueStatus(todo);
  // Without a due date the label is left out, which keeps 无截止日期 off the chip.
  const text = joinParts([todo.content, todo.due_date && label]);
  const calmer = isDueToday ? 'warning' : 'default';
  return (
    <Chip
      size="small"
      variant="outlined"
      color={isOverdue ? 'error' : calmer}
      label={text}
      title={text}
      onClick={onClick}
      sx={chipSx}
    />
  );
}

/** The theme would fill the plain ones, and make them taller and wider than the coloured ones. */
const chipSx = {
  height: 24,
  minHeight: 0,
  border: 1,
  borderColor: 'divider',
  backgroundColor: 'transparent',
  fontSize: '12px',
  fontWeight: 500,
  '& .MuiChip-label': { paddingInline: '8px' },
};

/**
 * Only a section that directly follows another gets a line above it, so the first one has none.
 */
const sectionSx = { '& + section': { borderTop: 1, borderColor: 'divider' } };
