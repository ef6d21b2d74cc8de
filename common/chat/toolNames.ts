const WIDGET_TOOLS = {
  list_widgets: 'runs',
  get_widget: 'runs',
  create_widget: 'asks',
  update_widget: 'asks',
  create_widget_instance: 'asks',
  add_widget_records: 'asks',
} as const;

/**
 * Every tool that a skill can open, in the order in which the model is offered them. One that changes something asks for the
 * user's yes on a card.
 */
const TOOLS = {
  get_settings: 'runs',
  update_settings: 'asks',
  search_notes: 'runs',
  read_note: 'runs',
  get_current_note: 'runs',
  read_current_note: 'runs',
  read_note_image: 'runs',
  search_in_current_note: 'runs',
  summarize_current_note_section: 'runs',
  create_note: 'asks',
  edit_note: 'asks',
  edit_notes: 'asks',
  read_whiteboard: 'runs',
  create_whiteboard: 'asks',
  update_whiteboard: 'asks',
  ...WIDGET_TOOLS,
  search_todos: 'runs',
  get_today_todos: 'runs',
  create_todo: 'asks',
  create_todos: 'asks',
  search_memory: 'runs',
  add_memory: 'asks',
  update_memory: 'asks',
  list_memories: 'runs',
  write_document: 'runs',
  schedule_task: 'asks',
  list_scheduled_tasks: 'runs',
  cancel_scheduled_task: 'asks',
  web_search: 'runs',
} as const satisfies Record<string, 'runs' | 'asks'>;

export type ToolName = keyof typeof TOOLS;
export const TOOL_NAMES = Object.keys(TOOLS) as readonly ToolName[];
export const WIDGET_TOOL_NAMES = Object.keys(WIDGET_TOOLS) as readonly (keyof typeof WIDGET_TOOLS)[];

export type WriteToolName =
  | { [Name in ToolName]: (typeof TOOLS)[Name] extends 'asks' ? Name : never }[ToolName]
  // No model calls it: it is the card that a finished long document makes.
  | 'save_document';

export const WRITE_TOOL_NAMES: ReadonlySet<string> = new Set([
  ...TOOL_NAMES.filter((name) => TOOLS[name] === 'asks'),
  'save_document',
]);

export function isWriteTool(name: unknown): name is WriteToolName {
  return typeof name === 'string' && WRITE_TOOL_NAMES.has(name);
}
