import { decodePercent } from '../../../common/markdown/decodePercent';
import type { PageNote } from '../../../common/types/notes/note';
import type { TodoRecord } from '../../../common/types/todos/todo';
import { fetchTodos } from '../../api/todos';
import { PAGE_WIDTH } from '../../markdown/paste/pictures/embedPictures';
import { makeElement } from '../../markdown/preview/makeElement';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { resolveTodoListScope } from '../../utils/links/todoScopes';
import { isTodoDoneOnDay, todoDueDayLabel } from '../../utils/todos/todoDates';
import { drawSceneToCanvas } from '../../utils/whiteboards/drawSceneToCanvas';
import { isWhiteboardNote } from '../../utils/whiteboards/whiteboardContent';
import { loadPreviewDrawing } from '../../whiteboard/scene/loadPreviewDrawing';

const EMBED = /^app:\/\/(whiteboard|todo-list)\/+([^?#]+)/i;
/**
 * The scale is used twice: the board is drawn with it, and the canvas width is divided by it
 * again, so a canvas of 1000 pixels is shown 500 wide.
 */
const PICTURE = { scale: 2, maxSide: 4000 };

/** In the text whiteboards and lists of todos are mere links, which lead nowhere in a file. What they show takes their place. */
export async function drawEmbeds(page: ParentNode, theme: 'light' | 'dark'): Promise<void> {
  const embeds = [...page.querySelectorAll('a')].flatMap((link) => {
    // Other links, and anchors without an address, match nothing: kind stays undefined and they
    // drop out.
    const [, kind, reference = ''] = EMBED.exec(link.getAttribute('href') ?? '') ?? [];
    return kind ? [{ link, kind: kind.toLowerCase(), reference: decodePercent(reference) }] : [];
  });
  if (embeds.length === 0) return;
  const [notes, todos] = await Promise.all([readAllNotes(), fetchTodos({ includeCompleted: true })]);
  for (const { link, kind, reference } of embeds) {
    const title = link.textContent;
    const shown =
      kind === 'whiteboard'
        ? await drawBoard(findBoard(notes, reference), title, theme === 'dark')
        : drawList(resolveTodoListScope(todos, reference, notes), title);
    putInPlace(link, shown);
  }
}

function findBoard(notes: readonly PageNote[], reference: string): PageNote | undefined {
  // The reference is text, so the numeric id is compared as text: "7" finds note 7. A match that
  // is no whiteboard is passed over.
  return notes.find(
    (note) => (note.sync_id === reference || String(note.id) === reference) && isWhiteboardNote(note),
  );
}

async function drawBoard(board: PageNote | undefined, title: string, dark: boolean): Promise<Element> {
  const remark = (text: string) => makeElement('span', { className: 'export-remark' }, text);
  if (!board) return remark(`${title}（未找到）`);
  const drawing = await loadPreviewDrawing(board.content);
  if (drawing.elements.length === 0) return remark(`${board.title || title}（空白画布）`);
  // A board that can't be drawn becomes a remark, and the links after it still get their turn.
  try {
    const canvas = await drawSceneToCanvas(drawing, { ...PICTURE, dark });
    return makeElement('img', {
      className: 'export-board',
      alt: board.title || title,
      src: canvas.toDataURL(),
      width: Math.min(canvas.width / PICTURE.scale, PAGE_WIDTH),
    });
  } catch (error) {
    console.warn('[exportNoteDocument] 画布无法导出:', board.title, error);
    return remark(`${board.title || title}（画布无法显示）`);
  }
}

/** As in the note: the open todos, and how many are done. */
function drawList(todos: readonly TodoRecord[], title: string): Element {
  const open = todos.filter((todo) => !isTodoDoneOnDay(todo, new Date()));
  const rows = open.map((todo) => {
    const box = makeElement('input', { type: 'checkbox' });
    const day = makeElement('span', { className: 'export-remark' }, todoDueDayLabel(todo));
    const checkbox = makeElement('span', { className: 'task-list-checkbox' }, box);
    return makeElement('li', { className: 'task-list-item' }, checkbox, `${todo.content} `, day);
  });
  const count = makeElement(
    'span',
    { className: 'export-remark' },
    `${todos.length - open.length} / ${todos.length}`,
  );
  return makeElement(
    'div',
    { className: 'export-todo-list' },
    makeElement('div', { className: 'export-todo-list-title' }, makeElement('b', {}, title), ' ', count),
    makeElement('ul', { className: 'contains-task-list' }, ...rows),
  );
}

/** A list can't stand in a paragraph. */
function putInPlace(link: Element, shown: Element): void {
  const paragraph = link.parentElement;
  // Only a link that is the paragraph's whole text gives up the paragraph too; words beside it
  // would be lost. Pictures and remarks are inline and replace just the link.
  const isAlone = paragraph?.localName === 'p' && paragraph.textContent.trim() === link.textContent.trim();
  (isAlone && shown.localName === 'div' ? paragraph : link).replaceWith(shown);
}
