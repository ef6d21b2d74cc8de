import Box from '@mui/material/Box';
import type { CSSObject } from '@mui/material/styles';
import type { TodoReferenceKind } from '../../markdown/dialect/todoEmbed';
import { CompactIconButton } from '../../ui/CompactIconButton';
import { EDITOR_COMMANDS } from './editorCommands';
import { ToolMenuButton } from './ToolMenuButton';

interface TodoToolProps {
  readonly actions: {
    readonly formatBlock: (linePrefix: string) => void;
    readonly referToTodo: (kind: TodoReferenceKind) => void;
  };
  readonly disabled: boolean;
  /**
   * Reaches the main button only. The arrow beside it has a fixed -1, so the pair is a single stop
   * for the Tab key.
   */
  readonly tabIndex: number;
  readonly 'aria-pressed'?: true;
}

/** Starts a task list. Its arrow has the tasks that come from todos. */
export function TaskListTool({ actions, ...button }: TodoToolProps) {
  const { label, icon: Icon, block } = EDITOR_COMMANDS.taskList;
  // Shared by the wide button and the first menu entry, so that both pass the same prefix "- [ ]
  // ".
  const startList = () => actions.formatBlock(block);
  const options = [
    { label, hint: '勾选框，需要时再加入待办', run: startList },
    { label: '引用待办…', hint: '插入已有的或新建一条，两边同步', run: () => actions.referToTodo('single') },
    { label: '待办清单…', hint: '按这篇笔记或标签动态列出', run: () => actions.referToTodo('list') },
  ];
  return (
    <Box sx={splitSx}>
      <CompactIconButton {...button} title={label} onClick={startList}>
        <Icon />
      </CompactIconButton>
      <ToolMenuButton title="更多任务选项" options={options} disabled={button.disabled} tabIndex={-1} />
    </Box>
  );
}

export function EmbedTodoTool({ actions, ...button }: TodoToolProps) {
  const { label, icon: Icon } = EDITOR_COMMANDS.embedTodo;
  return (
    <CompactIconButton {...button} title={label} onClick={() => actions.referToTodo('single')}>
      <Icon />
    </CompactIconButton>
  );
}

/** Both parts share the room of one tool. */
const splitSx: CSSObject = {
  display: 'flex',
  '&& .MuiIconButton-root': { width: '24px', margin: 0 },
  '&& .MuiIconButton-root[aria-haspopup]': { width: '12px', paddingRight: '2px', borderRadius: '5px' },
};
