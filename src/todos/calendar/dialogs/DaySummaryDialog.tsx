import Box from '@mui/material/Box';
import ButtonBase from '@mui/material/ButtonBase';
import { alpha, type CSSObject, type Theme } from '@mui/material/styles';
import type { ReactNode } from 'react';
import { inOneLine } from '../../../../common/cutText';
import type { PageNote } from '../../../../common/types/notes/note';
import type { TodoRecord } from '../../../../common/types/todos/todo';
import { DoneTodoIcon, EventIcon, OpenTodoIcon } from '../../../icons/todoIcons';
import { accentTextColor } from '../../../theme/accentTextColor';
import { parseStoredTime } from '../../../utils/time/storedTimes';
import { isRepeatNotStarted, isTodoCompleted } from '../../../utils/todos/todoDates';
import { calendarNoteTitle } from '../calendarNoteTitle';
import { type DayFocus, formatFocusLong } from '../focusTimes';
import { formatTimeHHMM } from '../noteCalendar';
import { CalendarDialog } from './CalendarDialog';
import { TagChips } from './TagChips';

export interface DaySummary extends DayFocus {
  readonly date: Date;
  readonly notes: readonly PageNote[];
  /** Those that are due on the day. The counts also include repeating ones that were done on it. */
  readonly todos: readonly TodoRecord[];
}

interface DaySummaryDialogProps {
  readonly summary: DaySummary;
  readonly onOpenNote: (note: PageNote) => void;
  readonly onClose: () => void;
}

/**
 * Looked up with the note's stored type. A type that is not listed here is shown as 笔记.
 */
const NOTE_KINDS: Readonly<Record<string, string>> = {
  markdown: 'Markdown',
  wysiwyg: '富文本',
  whiteboard: '画布',
};

export function DaySummaryDialog({ summary, onOpenNote, onClose }: DaySummaryDialogProps) {
  const { date, notes, todos, focusTimeSeconds } = summary;
  // Closes first, so that if both callbacks set the same state of the owner, the opened note has
  // the last word.
  const open = (note: PageNote) => {
    onClose();
    onOpenNote(note);
  };
  return (
    <CalendarDialog title={date.toLocaleDateString('zh-CN', { dateStyle: 'full' })} onClose={onClose}>
      <Section title="专注时长">
        <Box sx={{ fontSize: '30px', fontWeight: 700, lineHeight: 1.2, color: accentTextColor }}>
          {formatFocusLong(focusTimeSeconds)}
        </Box>
      </Section>
      {todos.length > 0 && (
        <Section title={`待办事项 (${summary.todosCompleted}/${summary.todosTotal})`}>
          {todos.map((todo) => (
            <TodoLine key={todo.id} todo={todo} />
          ))}
        </Section>
      )}
      {notes.length > 0 && (
        <Section title={`笔记 (${notes.length})`}>
          {notes.map((note) => (
            <NoteCard key={note.id} note={note} onOpen={() => open(note)} />
          ))}
        </Section>
      )}
      {notes.length === 0 && todos.length === 0 && focusTimeSeconds === 0 && (
        <Box sx={{ padding: '24px', textAlign: 'center', color: 'text.secondary' }}>这一天暂无记录</Box>
      )}
    </CalendarDialog>
  );
}

/**
 * The margin applies only to a section that follows another one, so a section that is left out
 * leaves no gap behind.
 */
function Section({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <Box component="section" sx={{ display: 'grid', gap: '6px', '& + &': { marginTop: '20px' } }}>
      <Box component="h3" sx={{ margin: 0, fontSize: '12.5px', fontWeight: 600, color: 'text.secondary' }}>
        {title}
      </Box>
      {children}
    </Box>
  );
}

function TodoLine({ todo }: { readonly todo: TodoRecord }) {
  const isDone = isTodoCompleted(todo);
  const Mark = isRepeatNotStarted(todo) ? EventIcon : isDone ? DoneTodoIcon : OpenTodoIcon;
  return (
    <Box sx={(theme) => ({ ...rowSx(theme, isDone), display: 'flex', gap: '10px' })}>
      <Mark fontSize="small" color={isDone ? 'success' : 'disabled'} sx={{ marginTop: '2px' }} />
      <div>
        <Box sx={isDone ? { color: 'text.secondary', textDecoration: 'line-through' } : undefined}>
          {inOneLine(todo.content, 1000)}
        </Box>
        {todo.focus_time_seconds > 0 && (
          <Box
            sx={({ palette }) => ({
              fontSize: '12px',
              color: palette.mode === 'dark' ? '#c4a7ff' : '#7c3aed',
            })}
          >
            {formatFocusLong(todo.focus_time_seconds)}
          </Box>
        )}
      </div>
    </Box>
  );
}

/**
 * Rendered as a div because the card holds block elements, which a button element may not contain.
 * ButtonBase still gives it the button role and the keyboard handling.
 */
function NoteCard({ note, onOpen }: { readonly note: PageNote; readonly onOpen: () => void }) {
  // Either text is empty when its time can't be read, as formatTimeHHMM turns null into an empty
  // string.
  const [created, updated] = [note.created_at, note.updated_at].map((time) =>
    formatTimeHHMM(parseStoredTime(time)),
  );
  // Compares the stored values and not the shown minutes. A note without an update time counts as
  // unchanged.
  const wasChanged = note.updated_at && note.updated_at !== note.created_at;
  return (
    <ButtonBase
      component="div"
      onClick={onOpen}
      sx={[(theme) => rowSx(theme), { display: 'block', '&:hover': { backgroundColor: 'action.selected' } }]}
    >
      <Box sx={{ fontWeight: 600 }}>{calendarNoteTitle(note)}</Box>
      <TagChips tags={note.tags} />
      <Box sx={{ fontSize: '12px', color: 'text.secondary' }}>
        {`${NOTE_KINDS[note.note_type] ?? '笔记'} · ${created}${wasChanged ? ` (更新于 ${updated})` : ''}`}
      </Box>
    </ButtonBase>
  );
}

function rowSx({ palette }: Theme, isDone = false): CSSObject {
  return {
    padding: '9px 12px',
    borderRadius: '10px',
    overflowWrap: 'anywhere',
    backgroundColor: isDone ? alpha(palette.success.main, 0.09) : alpha(palette.text.primary, 0.035),
  };
}
