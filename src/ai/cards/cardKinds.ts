/*
 * Turns an action's tool name and stored status into what its card displays. One table of labels
 * and icons serves both the header and the title, each with its own fallback for a name that the
 * table lacks. Status is narrowed separately, so that callers can branch on a known set of values.
 */
import type { ActionStatus, PendingAction } from '../../../common/types/ai/conversation';
import {
  ZezarNoteIcon,
  ZezarPluginIcon,
  ZezarSettingsIcon,
  ZezarTodoIcon,
  ZezarWhiteboardIcon,
} from '../../icons/appIcons';
import { MemoryIcon, NewNoteIcon, TodoListIcon } from '../../icons/assistantIcons';
import type { AppIcon } from '../../icons/createAppIcon';
import { EditIcon } from '../../icons/listIcons';

interface CardHeader {
  readonly label: string;
  readonly Icon: AppIcon;
}

/**
 * The record type promises an entry for any string, but an unlisted name yields undefined, so
 * lookups need their fallbacks.
 */
const CARD_HEADERS: Readonly<Record<string, CardHeader>> = {
  update_settings: { label: '修改设置', Icon: ZezarSettingsIcon },
  create_note: { label: '新建笔记', Icon: NewNoteIcon },
  edit_note: { label: '编辑笔记', Icon: EditIcon },
  edit_notes: { label: '批量编辑笔记', Icon: EditIcon },
  create_whiteboard: { label: '新建画布', Icon: ZezarWhiteboardIcon },
  update_whiteboard: { label: '修改画布', Icon: ZezarWhiteboardIcon },
  create_todo: { label: '新建待办', Icon: ZezarTodoIcon },
  create_todos: { label: '新建待办', Icon: TodoListIcon },
  add_memory: { label: '记住', Icon: MemoryIcon },
  update_memory: { label: '更新记忆', Icon: MemoryIcon },
  write_long_document: { label: '写长文档', Icon: ZezarNoteIcon },
  save_document: { label: '保存长文', Icon: ZezarNoteIcon },
  create_widget: { label: '生成组件', Icon: ZezarPluginIcon },
  update_widget: { label: '修改组件', Icon: ZezarPluginIcon },
  create_widget_instance: { label: '新建组件实例', Icon: ZezarPluginIcon },
  add_widget_records: { label: '写入组件数据', Icon: ZezarPluginIcon },
};

/**
 * Only membership counts here, not order; a status left out would be shown as pending.
 */
const ACTION_CARD_STATUSES: readonly ActionStatus[] = [
  'pending',
  'running',
  'done',
  'failed',
  'cancelled',
  'dismissed',
  'superseded',
];

export function cardHeader({ name }: PendingAction): CardHeader {
  return CARD_HEADERS[name] ?? { label: '操作', Icon: EditIcon };
}

/**
 * Empty strings are skipped too: create_note without summary or label gives 新建笔记, and an unlisted
 * tool gives its raw name.
 */
export function actionTitle({ summary, label, name }: PendingAction): string {
  return summary || label || CARD_HEADERS[name]?.label || name;
}

/**
 * The executing flag wins over the stored status, so a failed action being retried counts as
 * running.
 */
export function actionCardStatus({ status }: PendingAction, executing = false): ActionStatus {
  return executing ? 'running' : (ACTION_CARD_STATUSES.find((known) => known === status) ?? 'pending');
}
