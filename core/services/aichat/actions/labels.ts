/*
 * Gives write tools their Chinese display labels; keying the record by WriteToolName makes the
 * compiler demand a label for each of them.
 */
import { isWriteTool, type WriteToolName } from '../../../../common/chat/toolNames';

export const ACTION_LABELS: Readonly<Record<WriteToolName, string>> = {
  update_settings: '修改应用设置',
  create_note: '创建笔记',
  edit_note: '编辑笔记',
  edit_notes: '批量编辑笔记',
  create_whiteboard: '创建画布',
  update_whiteboard: '修改画布',
  create_todo: '创建待办',
  create_todos: '批量创建待办',
  add_memory: '保存记忆',
  update_memory: '更新记忆',
  save_document: '保存长文',
  schedule_task: '安排定时任务',
  cancel_scheduled_task: '取消定时任务',
  create_widget: '生成组件',
  update_widget: '修改组件',
  create_widget_instance: '新建组件实例',
  add_widget_records: '写入组件数据',
};

export function labelOf(name: string): string {
  // The guard narrows the name for the lookup; other tools show their raw name.
  return isWriteTool(name) ? ACTION_LABELS[name] : name;
}
