/*
 * Finds the icon that stands for a tool, by a table whose rows pair one icon with the names of its
 * tools. The icon elements are made once, when the module loads, so the same name gives the same
 * object each time. ToolAvatar depends on that, as its effect would start its timer anew for a new
 * element.
 */
import type { ReactElement } from 'react';
import { ZezarCalendarIcon, ZezarNoteIcon, ZezarSettingsIcon, ZezarTodoIcon } from '../../icons/appIcons';
import { MemoryIcon } from '../../icons/assistantIcons';
import { PictureIcon } from '../../icons/commandIcons';
import { FileIcon } from '../../icons/composerIcons';
import { EditIcon, SearchIcon } from '../../icons/listIcons';

/**
 * Names are compared whole, so 'read_note_image' gets the picture and not the file icon of
 * 'read_note'. The first row with the name wins.
 */
const TOOL_ICON_KINDS: readonly (readonly [icon: ReactElement, tools: readonly string[]])[] = [
  [
    <FileIcon key="reading" />,
    ['read_note', 'read_skill', 'read_current_note', 'summarize_current_note_section', 'get_widget'],
  ],
  [<ZezarSettingsIcon key="settings" />, ['get_settings', 'update_settings']],
  [<SearchIcon key="search" />, ['search_notes', 'web_search', 'search_in_current_note', 'list_widgets']],
  [<ZezarNoteIcon key="note" />, ['get_current_note', 'create_note', 'write_document', 'save_document']],
  [<PictureIcon key="image" />, ['read_note_image']],
  [
    <EditIcon key="edit" />,
    [
      'edit_note',
      'edit_notes',
      'create_whiteboard',
      'update_whiteboard',
      'create_widget',
      'update_widget',
      'create_widget_instance',
      'add_widget_records',
    ],
  ],
  [<ZezarTodoIcon key="todo" />, ['search_todos', 'create_todo', 'create_todos']],
  [<ZezarCalendarIcon key="calendar" />, ['get_today_todos']],
  [<MemoryIcon key="memory" />, ['search_memory', 'add_memory', 'update_memory', 'list_memories']],
];

/** Not every tool has one. */
export function toolIconFor(toolName: string | null | undefined): ReactElement | null {
  // A name that stands in no row finds nothing, and the answer is null.
  return TOOL_ICON_KINDS.find(([, tools]) => tools.includes(toolName ?? ''))?.[0] ?? null;
}
