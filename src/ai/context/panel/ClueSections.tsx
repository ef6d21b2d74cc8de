import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import Typography from '@mui/material/Typography';
import type { ReactNode } from 'react';
import type { TodoRecord } from '../../../../common/types/todo';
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

const EXCERPT_CHARS = 56;
const MEMORY_CHARS = 88;

export function ClueSections({
  clues: { notes, todos, memories },
  onSelectNote,
  onOpenTodos,
}: ClueSectionsProps) {
  return (
    <>
      <ContextSection title="相关笔记" count={notes.length}>
        {notes.map((note) => (
          <ButtonBase key={note.id} onClick={() => onSelectNote(note.id)} sx={noteSx}>
            <div>{note.title || '未命名'}</div>
            <small>{describeRelation(note)}</small>
            <small>{clipWithEllipsis(stripMarkdownToPreviewText(note.excerpt), EXCERPT_CHARS)}</small>
          </ButtonBase>
        ))}
      </ContextSection>
      <ContextSection title="相关待办" count={todos.length}>
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: '6px', padding: '2px 8px' }}>
          {todos.map((todo) => (
            <TodoChip key={todo.id} todo={todo} onClick={onOpenTodos} />
          ))}
        </Box>
      </ContextSection>
      <ContextSection title="相关记忆" count={memories.length}>
        {memories.map(({ id, content, stalenessLabel }) => (
          <Box key={id} sx={{ padding: '3px 8px', fontSize: '12.5px', overflowWrap: 'anywhere' }}>
            {joinParts([clipWithEllipsis(content, MEMORY_CHARS), stalenessLabel])}
          </Box>
        ))}
      </ContextSection>
    </>
  );
}

interface ContextSectionProps {
  readonly title: string;
  readonly count: number;
  readonly children: ReactNode;
}

function ContextSection({ title, count, children }: ContextSectionProps) {
  if (count === 0) return null;
  return (
    <Box component="section" aria-label={title} sx={sectionSx}>
      <Typography variant="caption" component="h3" color="textSecondary" sx={headingSx}>
        {`${title} · ${count}`}
      </Typography>
      {children}
    </Box>
  );
}

function TodoChip({ todo, onClick }: { readonly todo: TodoRecord; readonly onClick?: () => void }) {
  const { label, isOverdue, isDueToday } = todoDueStatus(todo);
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

/** The theme would fill the plain ones and make them taller than the coloured ones. */
const chipSx = {
  height: 24,
  minHeight: 0,
  border: 1,
  borderColor: 'divider',
  backgroundColor: 'transparent',
  fontSize: '12px',
  fontWeight: 500,
};

const sectionSx = { padding: '10px 8px 8px', '& + section': { borderTop: 1, borderColor: 'divider' } };
const headingSx = { padding: '0 8px 4px', fontWeight: 600 };

const noteSx = {
  display: 'block',
  width: '100%',
  padding: '5px 8px',
  borderRadius: '8px',
  textAlign: 'left',
  font: 'inherit',
  fontSize: '13px',
  lineHeight: 1.5,
  '&:hover, &:focus-visible': { backgroundColor: 'action.hover' },
  '& > div, & > small': {
    display: 'block',
    overflow: 'hidden',
    textOverflow: 'ellipsis',
    whiteSpace: 'nowrap',
  },
  '& > small': { fontSize: '12px', color: 'text.secondary' },
} as const;
