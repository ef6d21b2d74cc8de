import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import FormControlLabel from '@mui/material/FormControlLabel';
import LinearProgress from '@mui/material/LinearProgress';
import Switch from '@mui/material/Switch';
import type { CSSObject, Theme } from '@mui/material/styles';
import { useContext, useMemo, useState } from 'react';
import { CloseIcon } from '../../icons/controlIcons';
import { StandaloneContext } from '../../store/standaloneContext';
import { settleRows, useStillRows } from '../../store/todos/ticks';
import { useTodoCache } from '../../store/todos/useTodoCache';
import { useAllNotes } from '../../store/useAllNotes';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { resolveTodoListScope } from '../../utils/links/todoScopes';
import { isTodoDoneOnDay } from '../../utils/todos/todoDates';
import { LinkedTodoRows } from './LinkedTodoRows';
import { QuickAddField } from './QuickAddField';
import { useQuickAdd } from './useQuickAdd';

interface TodoListContentProps {
  /** The scope. */
  readonly reference: string;
  /**
   * It also names the progress bar and the list of rows for screen readers.
   */
  readonly title?: string;
  readonly editable?: boolean;
  readonly selected?: boolean;
  /** Takes the list out of its note. */
  readonly onRemove?: () => void;
}

/** The todos of a scope on a card, always as they are now. */
export function TodoListContent(props: TodoListContentProps) {
  const { reference, title = '待办清单', editable = true, selected = false, onRemove } = props;
  const { todos, loading, error: cacheError } = useTodoCache();
  const notes = useNotesOfScope(reference);
  const quickAdd = useQuickAdd(reference, notes);
  const [showsDone, setShowsDone] = useState(false);
  // The notes must keep their identity between renders, or this would be worked out anew each
  // time.
  const items = useMemo(() => resolveTodoListScope(todos, reference, notes), [todos, reference, notes]);
  const open = useMemo(() => items.filter((todo) => !isTodoDoneOnDay(todo, new Date())), [items]);
  const shown = useStillRows(showsDone ? items : open);
  const done = items.length - open.length;
  // A failed adding is what the user has just done, so it goes before an error of the cache.
  const error = quickAdd.error || cacheError;

  const showDone = (isOn: boolean) => {
    settleRows();
    setShowsDone(isOn);
  };

  return (
    <Box sx={(theme) => cardSx(theme, selected)}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: '8px', minHeight: 26 }}>
        <Box sx={{ flex: 1, minWidth: 0, fontWeight: 700 }}>{title}</Box>
        <Box sx={{ flex: 'none', fontSize: '12px', color: 'text.secondary' }}>
          {done} / {items.length}
        </Box>
        {onRemove && (
          <CompactIconButton
            size="sm"
            title="移除引用，保留待办"
            aria-label="移除待办清单引用"
            onClick={onRemove}
          >
            <CloseIcon />
          </CompactIconButton>
        )}
      </Box>
      <LinearProgress
        variant="determinate"
        value={items.length === 0 ? 0 : (done / items.length) * 100}
        aria-label={title}
        sx={{ height: 3, borderRadius: '2px', backgroundColor: 'divider' }}
      />
      {error && <Alert severity="error">{error}</Alert>}
      <LinkedTodoRows
        todos={shown}
        label={title}
        maxHeight={360}
        readOnly={!editable}
        hidesDone={!showsDone}
      />
      {shown.length === 0 && (
        <Box sx={{ paddingY: '7px', color: 'text.secondary', visibility: loading ? 'hidden' : undefined }}>
          {items.length > 0 ? '全部完成了' : '还没有待办，从下一步行动开始'}
        </Box>
      )}
      <Box
        sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', justifyContent: 'end', gap: '8px' }}
      >
        {editable && <QuickAddField {...quickAdd} />}
        <FormControlLabel
          label="显示已完成"
          labelPlacement="start"
          disableTypography
          control={<Switch size="small" checked={showsDone} onChange={(_, isOn) => showDone(isOn)} />}
          sx={{ margin: 0, gap: '6px', fontSize: '12px', color: 'text.secondary' }}
        />
      </Box>
    </Box>
  );
}

/** A window of one note hears of that note alone, so it stands in front of its older self. */
function useNotesOfScope(scope: string) {
  const own = useContext(StandaloneContext)?.notes;
  // Only a scope that starts with "note/" names a note, so the hook is told whether notes are
  // needed; it is called either way, as hooks must be.
  const all = useAllNotes(scope.startsWith('note/'));
  return useMemo(() => (own ? [...own, ...all] : all), [own, all]);
}

/**
 * Selection changes the colour of the border and not its width, so nothing moves. White space,
 * cursor and font size are inherited in CSS, so the card sets its own against those of the text
 * around it.
 */
function cardSx({ palette, custom }: Theme, isSelected: boolean): CSSObject {
  return {
    display: 'grid',
    gridTemplateColumns: '100%',
    gap: '6px',
    padding: '10px 16px',
    borderRadius: `${custom.radius.md}px`,
    border: `1px solid ${isSelected ? palette.primary.main : custom.surface.strongBorder}`,
    fontSize: '14px',
    lineHeight: '20px',
    whiteSpace: 'normal',
    cursor: 'default',
  };
}
