import Box from '@mui/material/Box';
import InputBase from '@mui/material/InputBase';
import type { KeyboardEvent } from 'react';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { ZezarTodoIcon } from '../../icons/appIcons';
import { useTicked } from '../../store/todos/ticks';
import { useWaitingWords } from '../../store/waitingWords';
import { isImeComposing } from '../../utils/dom/isImeComposing';
import { pressAgain } from '../../utils/dom/pressAgain';
import { ownClick } from '../card/cardContexts';
import { HomeCard, type OpensTarget } from '../card/HomeCard';
import { EmptyText, smallSx, TextButton } from '../card/pieces';
import { fitTodayList } from '../data/todoFacts';
import { TodayTodoRow } from './TodayTodoRow';
import { useTodayTodos } from './useTodayTodos';

interface TodayTodosCardProps extends OpensTarget {
  /** The card has completed or added a todo. */
  readonly onChanged: () => void;
  /**
   * Only a change of it counts: it makes the lists load again.
   */
  readonly refreshKey: number;
}

export function TodayTodosCard({ onOpen, onChanged, refreshKey }: TodayTodosCardProps) {
  const ticked = useTicked();
  const { todos, complete, add } = useTodayTodos(refreshKey, onChanged);
  const { today, overdue, more } = fitTodayList(todos ?? { today: [], overdue: [] });
  const drawRow = (todo: TodoRecord, isOverdue: boolean) => (
    <TodayTodoRow
      key={todo.id}
      todo={todo}
      isOverdue={isOverdue}
      isCompleting={ticked.has(todo.id)}
      onComplete={() => complete(todo.id)}
    />
  );

  // The meta and the overdue heading count the full lists, as today and overdue may be shortened
  // here.
  return (
    <HomeCard icon={ZezarTodoIcon} title="今日待办" meta={todos?.today.length} onOpen={onOpen}>
      {todos && today.length === 0 && <EmptyText>今天没有待办</EmptyText>}
      {today.map((todo) => drawRow(todo, false))}
      {overdue.length > 0 && <Box sx={overdueSx}>已逾期 {todos?.overdue.length}</Box>}
      {overdue.map((todo) => drawRow(todo, true))}
      {more > 0 && <TextButton onClick={onOpen}>还有 {more} 项</TextButton>}
      <NewTodoField onAdd={add} />
    </HomeCard>
  );
}

/**
 * onAdd must answer false on failure and not reject, or the words would not come back into the
 * field.
 */
function NewTodoField({ onAdd }: { readonly onAdd: (content: string) => Promise<boolean> }) {
  const [text, setText] = useWaitingWords('todo for today');
  const addByKey = async (event: KeyboardEvent) => {
    if (event.key !== 'Enter' || isImeComposing(event) || !text.trim()) return;
    setText(''); // At once, so that the next one can be typed.
    const isAdded = await onAdd(text.trim());
    // Puts the refused words before what was typed since: "A" refused while "B" was typed gives "A
    // B". The filter drops an empty field, so no stray space is left behind.
    if (!isAdded) setText((next) => [text, next].filter(Boolean).join(' '));
  };
  return (
    <InputBase
      ref={pressAgain}
      fullWidth
      placeholder="＋ 添加今天的待办"
      value={text}
      onChange={(event) => setText(event.target.value)}
      onKeyDown={addByKey}
      onClick={ownClick()}
      inputProps={{ 'aria-label': '添加今天的待办' }}
      sx={fieldSx}
    />
  );
}

const overdueSx = { ...smallSx, margin: '6px 0 2px', fontWeight: 600, color: 'error.main' } as const;

const fieldSx = {
  margin: '8px 0 -4px',
  paddingTop: '6px',
  borderTop: 1,
  borderColor: 'divider',
  fontSize: '13.5px',
} as const;
