export const WIDGET_TOOL_NAMES = [
  'list_widgets',
  'get_widget',
  'create_widget',
  'update_widget',
  'create_widget_instance',
  'add_widget_records',
] as const;

/** Every tool that a skill can open, in the order in which the model is offered them. */
export const TOOL_NAMES = [
  'get_settings',
  'update_settings',
  'search_notes',
  'read_note',
  'get_current_note',
  'read_current_note',
  'read_note_image',
  'search_in_current_note',
  'summarize_current_note_section',
  'create_note',
  'edit_note',
  'edit_notes',
  'read_whiteboard',
  'create_whiteboard',
  'update_whiteboard',
  ...WIDGET_TOOL_NAMES,
  'search_todos',
  'get_today_todos',
  'create_todo',
  'create_todos',
  'search_memory',
  'add_memory',
  'update_memory',
  'list_memories',
  'write_document',
  'schedule_task',
  'list_scheduled_tasks',
  'cancel_scheduled_task',
  'web_search',
] as const;

export type ToolName = (typeof TOOL_NAMES)[number];

const WRITE_TOOLS = [
  'update_settings',
  'create_note',
  'edit_note',
  'edit_notes',
  'create_whiteboard',
  'update_whiteboard',
  'create_todo',
  'create_todos',
  'add_memory',
  'update_memory',
  // No model calls it: it is the card that a finished long document makes.
  'save_document',
  'schedule_task',
  'cancel_scheduled_task',
  'create_widget',
  'update_widget',
  'create_widget_instance',
  'add_widget_records',
] as const satisfies readonly (ToolName | 'save_document')[];

export type WriteToolName = (typeof WRITE_TOOLS)[number];

/** The tools that change something, and so wait on a card for the user's yes. */
export const WRITE_TOOL_NAMES: ReadonlySet<string> = new Set(WRITE_TOOLS);

export function isWriteTool(name: unknown): name is WriteToolName {
  return typeof name === 'string' && WRITE_TOOL_NAMES.has(name);
}
