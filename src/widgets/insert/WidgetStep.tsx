import Button from '@mui/material/Button';
import DialogActions from '@mui/material/DialogActions';
import DialogContent from '@mui/material/DialogContent';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { useContext, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ListedWidget } from '../../../common/types/widgets/widgetSummary';
import { ZezarTodoIcon } from '../../icons/appIcons';
import { WidgetIconByName } from '../../icons/widgetIconNames';
import { StandaloneContext } from '../../store/standaloneContext';
import { useStore } from '../../store/useStore';
import { useWidgetStore } from '../../store/widgets';
import { askAiToCreateWidget } from '../../store/widgets/askAi';
import { ChoiceList, ChoiceRow } from './ChoiceRow';
import { describeMissingSize } from './widgetSizes';

interface WidgetStepProps {
  readonly onChoose: (widgetId: string) => void;
  readonly onSelectTodo?: () => void;
  readonly onClose: () => void;
}

const TODO_WORDS = '待办 任务 todo task';

export function WidgetStep({ onChoose, onSelectTodo, onClose }: WidgetStepProps) {
  const [search, setSearch] = useState('');
  // Spaces alone count as no search, which also decides which of the two empty notices is shown.
  const query = search.trim().toLowerCase();
  const widgets = findWidgets(
    useWidgetStore((state) => state.widgets),
    query,
  );
  // The store button is offered only where no standalone context is provided.
  const isMainWindow = useContext(StandaloneContext) === null;
  const hasTodo = onSelectTodo !== undefined && TODO_WORDS.includes(query);
  // Returns a handler and does nothing yet, so it can be called while rendering.
  const closeAnd = (act: () => void) => () => {
    // At once, because a closing dialog gives the focus back: later it would take it from what is opened here.
    flushSync(onClose);
    // By now the parent has rendered with the dialog closed, since flushSync does not return
    // before that.
    act();
  };

  return (
    <>
      <DialogContent sx={{ paddingBottom: 0 }}>
        <Typography variant="body2" color="textSecondary" sx={{ marginBottom: 1.5 }}>
          先选择组件，再选择它的一个实例。每个实例是一份独立的数据。
        </Typography>
        <TextField
          autoFocus
          fullWidth
          size="small"
          placeholder="搜索组件…"
          value={search}
          onChange={({ target }) => setSearch(target.value)}
        />
        <ChoiceList>
          {hasTodo && (
            <ChoiceRow
              icon={<ZezarTodoIcon />}
              name="待办"
              details="内置 · 引用或新建任务，直接勾选与编辑"
              onClick={closeAnd(onSelectTodo)}
            />
          )}
          {widgets.map(({ id, name, instanceCount, manifest }) => (
            <ChoiceRow
              key={id}
              icon={<WidgetIconByName icon={manifest.icon} />}
              name={name}
              details={[`${instanceCount} 个实例`, describeMissingSize(manifest.sizes), manifest.description]
                .filter(Boolean)
                .join(' · ')}
              onClick={() => onChoose(id)}
            />
          ))}
          {!hasTodo && widgets.length === 0 && (
            <Typography variant="body2" color="textSecondary" align="center" sx={{ paddingBlock: 3 }}>
              {query ? '没有找到匹配的组件' : '还没有组件，可以用 AI 生成，或从商店添加'}
            </Typography>
          )}
        </ChoiceList>
      </DialogContent>
      <DialogActions>
        <Button onClick={closeAnd(askAiToCreateWidget)}>用 AI 生成</Button>
        {isMainWindow && <Button onClick={closeAnd(openMarket)}>从商店添加</Button>}
        <Button onClick={onClose} sx={{ '&&&': { marginLeft: 'auto' }, color: 'text.secondary' }}>
          取消
        </Button>
      </DialogActions>
    </>
  );
}

/**
 * Reads the store at the time of the click, so this step need not subscribe to it.
 */
function openMarket(): void {
  useStore.getState().openPluginStore({ type: 'widget', tab: 'market' });
}

/**
 * Expects a query that is already trimmed and in lower case; only the widget's own text is lowered
 * here. An empty query keeps every widget.
 */
function findWidgets(widgets: readonly ListedWidget[], query: string): readonly ListedWidget[] {
  // filter makes a new array, which matters because sort works in place and would otherwise
  // reorder the store's own list. Pinned widgets come first: for a pinned `one` and an unpinned
  // `other` the difference is 0 - 1 = -1. For two alike it is 0, and the names decide by Chinese
  // collation.
  return widgets
    .filter(({ name, manifest }) => `${name} ${manifest.description}`.toLowerCase().includes(query))
    .sort(
      (one, other) =>
        Number(other.pinned) - Number(one.pinned) || one.name.localeCompare(other.name, 'zh-CN'),
    );
}
