import IconButton from '@mui/material/IconButton';
import Tooltip from '@mui/material/Tooltip';
import { useI18n } from '../../i18n/translate';
import { ZezarSparkleIcon } from '../../icons/appIcons';
import { useStore } from '../../store/useStore';
import { SegmentedControl } from '../../ui/SegmentedControl';
import type { AppToolbarProps } from './appToolbarProps';
import { CreateButton } from './CreateButton';
import { PluginCommandButtons } from './PluginCommandButtons';
import { RightGroup } from './RightGroup';
import { ShowCompletedToggle } from './ShowCompletedToggle';

/**
 * `onCreateTodo` accepts presets, so the arrow around it makes sure that a click calls it with
 * none.
 */
export function TodoActions({ onCreateTodo, todoShowCompleted, onTodoShowCompletedChange }: AppToolbarProps) {
  const { t } = useI18n();
  return (
    <>
      <CreateButton label={t('common.new')} onClick={() => onCreateTodo()} />
      <ShowCompletedToggle isShown={todoShowCompleted} onChange={onTodoShowCompletedChange} />
    </>
  );
}

/**
 * The option values go straight to `onTodoViewModeChange`, so they must be modes that the window's
 * state knows.
 */
export function TodoModes({ todoViewMode, onTodoViewModeChange }: AppToolbarProps) {
  const { t } = useI18n();
  return (
    <SegmentedControl
      ariaLabel="待办视图"
      value={todoViewMode}
      onChange={onTodoViewModeChange}
      options={[
        { value: 'quadrant', label: t('todos.quadrantView') },
        { value: 'focus', label: t('todos.focusView') },
      ]}
    />
  );
}

export function TodoExtras() {
  return (
    <RightGroup>
      <PlanningButton />
      <PluginCommandButtons surface="toolbar:todos" />
    </RightGroup>
  );
}

function PlanningButton() {
  const planTodos = () => {
    // Read at the click and not through the hook, so the button doesn't render again when the
    // store changes.
    const { aiNewChat, setAiCommandCenterOpen } = useStore.getState();
    // The chat is asked for before the panel opens, so the panel isn't opened on the previous chat
    // first. Nothing is awaited in between.
    aiNewChat({ title: '任务规划', mode: 'task-planning' });
    setAiCommandCenterOpen(true);
  };
  return (
    <Tooltip title="使用 ZezarAI 规划和拆解待办">
      <IconButton aria-label="AI 任务规划" onClick={planTodos}>
        <ZezarSparkleIcon fontSize="small" />
      </IconButton>
    </Tooltip>
  );
}
