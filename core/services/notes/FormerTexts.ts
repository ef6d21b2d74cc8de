import type { LinkRenamer } from '../../../common/markdown/renameLinks';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { LinkingTodo } from '../../dao/todos/TodoLists';

/**
 * What this computer's texts said before others came from elsewhere. Who renames a note has all its links follow: in a text of
 * theirs, one to the old title is for a note still to come.
 */
export class FormerTexts {
  private readonly notes = new Map<string, string>();
  private readonly todos: ReadonlyMap<number, LinkingTodo> | undefined;

  /** Without todos, all of them are as they were. */
  constructor(linkingTodos?: readonly LinkingTodo[]) {
    this.todos = linkingTodos && new Map(linkingTodos.map((todo) => [todo.id, todo]));
  }

  /** For each text that comes. What the first one has replaced was written here. */
  noteReplaced(syncId: string, former = ''): void {
    if (!this.notes.has(syncId)) this.notes.set(syncId, former);
  }

  renameInNote({ sync_id, content }: NoteRecord, rename: LinkRenamer): string {
    return renameInOwnLines(content, this.notes.get(sync_id) ?? content, rename);
  }

  /** The notes in which a link to the old title stays. */
  listKeeping(rename: LinkRenamer, findNote: (syncId: string) => NoteRecord | null): number[] {
    return [...this.notes.keys()].flatMap((syncId) => {
      const note = findNote(syncId);
      const content = note ? this.renameInNote(note, rename) : '';
      return note && rename(content) !== content ? note.id : [];
    });
  }

  renameInTodo(todo: LinkingTodo, rename: LinkRenamer): LinkingTodo {
    const former = this.todos ? this.todos.get(todo.id) : todo;
    const renameIn = (name: 'content' | 'description') =>
      renameInOwnLines(todo[name], former?.[name] ?? '', rename);
    return { ...todo, content: renameIn('content'), description: renameIn('description') };
  }
}

/** A line that both have changed counts as the other's. */
function renameInOwnLines(text: string, former: string, rename: LinkRenamer): string {
  const renamed = rename(text);
  if (text === former || text === renamed) return renamed;
  const [lines, own] = [text.split('\n'), new Set(former.split('\n'))];
  const choose = (line: string, index: number) => (own.has(lines[index] ?? '') ? line : lines[index]);
  return renamed.split('\n').map(choose).join('\n');
}
