import { createLinkRenamer, type TitleRename } from '../../../common/markdown/renameLinks';
import { toTitleKey } from '../../../common/markdown/wikiLinks';
import type { NoteRecord } from '../../../common/types/notes/note';
import type { DatabaseManager } from '../../dao/DatabaseManager';
import type { NoteDAO } from '../../dao/NoteDAO';
import { takeTurns } from '../../utils/time/takeTurns';
import type { LinkedTasks } from '../todos/LinkedTasks';
import { FormerTexts } from './FormerTexts';

interface Store {
  readonly noteDAO: NoteDAO;
  readonly dbManager: DatabaseManager;
  readonly linkedTasks: LinkedTasks;
}

interface Hearers {
  /** Told before the first link changes, and once more after the last: somebody may have begun to type in one of the notes. */
  readonly onRename: (rename: TitleRename) => void;
  readonly onWritten: (note: NoteRecord) => void;
  /** For a title that came from elsewhere. */
  readonly former?: FormerTexts;
}

/** Nothing when the links are to stay: they lead to another note with the old title, or would lead to one with the new. */
export function planRename(noteDAO: NoteDAO, oldTitle: string, newTitle: string): TitleRename | undefined {
  const [oldKey, newKey] = [oldTitle, newTitle].map(toTitleKey);
  if (!oldKey || !newKey || oldTitle === newTitle) return undefined;
  const titles = noteDAO.listTitles();
  const count = (key?: string) => titles.filter((title) => toTitleKey(title) === key).length;
  // The note itself has the new one.
  if (count(newKey) > 1 || (oldKey !== newKey && count(oldKey) > 0)) return undefined;
  const longerTitles = titles.filter((title) => {
    const key = toTitleKey(title);
    return key.length > oldKey.length && key.startsWith(oldKey);
  });
  return { oldTitle, newTitle, longerTitles };
}

/**
 * Those in the trash follow as well, or a click in one that comes back would make an empty note. Answers how many of the others
 * it has changed.
 */
export async function renameLinks(
  { noteDAO, dbManager, linkedTasks }: Store,
  rename: TitleRename,
  { onRename, onWritten, former = new FormerTexts() }: Hearers,
): Promise<number> {
  const toRenamed = createLinkRenamer(rename);
  const keptIn = former.listKeeping(toRenamed, (syncId) => noteDAO.findBySyncId(syncId));
  const tellRename = () => onRename(keptIn.length > 0 ? { ...rename, keptIn } : rename);
  tellRename();
  const letOthersIn = takeTurns();
  const write = (id: number) =>
    noteDAO.inTransaction(() => {
      const note = noteDAO.findByIdIncludeDeleted(id);
      const content = note && former.renameInNote(note, toRenamed);
      return content === null || content === note?.content ? null : noteDAO.updateLinks(id, content);
    });

  await dbManager.whenWritable(() => linkedTasks.renameLinks((todo) => former.renameInTodo(todo, toRenamed)));
  let affected = 0;
  for (const id of noteDAO.findLinkingIds(rename.oldTitle)) {
    await letOthersIn();
    const note = await dbManager.whenWritable(() => write(id));
    if (!note) continue;
    affected += 1;
    onWritten(note);
  }
  if (affected > 0) tellRename();
  return affected;
}
