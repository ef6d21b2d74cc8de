/*
 * Looks up the records that a call's ids point at and adds their titles, names or contents to its
 * arguments. NAMES picks the lookup by tool name, and the small helpers below it are shared
 * between single calls and lists. Nothing here throws for a record that isn't found: its name is
 * then undefined.
 */
import { isRecord } from '../../../../common/isRecord';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { findByGivenId, textOf } from '../../../utils/givenValues';
import type { Engine } from '../engine';

/**
 * The arguments with the names of the records that they point at, for a card to show in place of their numbers. A name
 * that the model has given itself counts for nothing.
 */
export function withRecordNames(name: string, args: ToolArguments, engine: Engine): ToolArguments {
  // The looked-up names are spread last, so a note_title that the model made up is overwritten
  // even when the lookup yields undefined. A tool without an entry in NAMES gets a plain copy.
  return { ...args, ...NAMES[name]?.(args, engine) };
}

type Names = (args: ToolArguments, engine: Engine) => ToolArguments;

const NAMES: Readonly<Record<string, Names>> = {
  edit_note: nameEdited,
  edit_notes: ({ edits }, engine) => ({ edits: nameEach(edits, (edit) => nameEdited(edit, engine)) }),
  update_whiteboard: ({ target_note_id }, engine) => ({ note_title: noteTitle(target_note_id, engine) }),
  create_todo: (todo, engine) => ({ ...nameParent(todo, engine), ...nameSource(todo, engine) }),
  create_todos: (args, engine) => ({
    ...nameSource(args, engine),
    todos: nameEach(args.todos, (todo) => nameParent(todo, engine)),
  }),
  cancel_scheduled_task: ({ id }, { hooks }) => ({
    task_title: hooks.automationScheduler?.list().find((task) => task.id === textOf(id))?.title,
  }),
  create_widget_instance: ({ widget_id }, { optional }) => ({
    widget_name: optional.widgetService?.dao.getWidget(textOf(widget_id))?.name,
  }),
  add_widget_records: ({ instance_id }, { optional }) => ({
    instance_name: optional.widgetService?.dao.getInstance(textOf(instance_id))?.name,
  }),
};

/** The user may change the tags while the card waits. */
function nameEdited({ id }: ToolArguments, engine: Engine): ToolArguments {
  return { note_title: noteTitle(id, engine), note_tags: findByGivenId(engine.noteDAO, id)?.tags };
}

function noteTitle(id: unknown, { noteDAO }: Engine): string | undefined {
  const note = findByGivenId(noteDAO, id);
  // An untitled note still gets a label, which sets it apart from a note that doesn't exist.
  return note ? note.title || '未命名' : undefined;
}

function nameParent({ parent_id }: ToolArguments, { todoDAO }: Engine): ToolArguments {
  return { parent_content: findByGivenId(todoDAO, parent_id)?.content };
}

function nameSource({ source_note_id }: ToolArguments, engine: Engine): ToolArguments {
  // The id is tried as a sync id first and then, if that gives no title, as findByGivenId reads
  // it.
  const title = engine.noteDAO.findBySyncId(textOf(source_note_id))?.title;
  return { source_note_title: title || noteTitle(source_note_id, engine) };
}

function nameEach(items: unknown, name: (item: ToolArguments) => ToolArguments): unknown {
  // Items that aren't records stay in their places, and a value that is no list is handed back as
  // it came.
  return Array.isArray(items)
    ? items.map((item) => (isRecord(item) ? { ...item, ...name(item) } : item))
    : items;
}
