import { ZezarGraphIcon, ZezarTodoIcon } from '../../icons/appIcons';
import { HistoryIcon } from '../../icons/HistoryIcon';
import type { NoteAction } from './noteActions';

interface MenuActionsInput {
  readonly onShowHistory: () => void;
  /** Missing for a whiteboard. */
  readonly onPromoteTasks?: () => void;
  /** Missing while no plugin offers the graph. */
  readonly onShowInGraph?: () => void;
}

/** What is done too seldom for a button: it stands in the menu, above the actions that are folded away. */
export function listMenuActions({
  onShowHistory,
  onPromoteTasks,
  onShowInGraph,
}: MenuActionsInput): readonly NoteAction[] {
  const actions: readonly (NoteAction | undefined)[] = [
    { key: 'history', label: '历史版本', icon: HistoryIcon, run: onShowHistory },
    onPromoteTasks && {
      key: 'promote-tasks',
      label: '把未完成的任务都加入待办',
      icon: ZezarTodoIcon,
      run: onPromoteTasks,
    },
    onShowInGraph && { key: 'graph', label: '在图谱中查看', icon: ZezarGraphIcon, run: onShowInGraph },
  ];
  return actions.filter((action) => action !== undefined);
}
