/*
 * Turns list items that begin with `[ ]` or `[x]` into tasks with a checkbox. A core rule walks
 * the tokens after `inline`, because only then do paragraphs have their children. It marks the
 * item and its list and puts a checkbox token before the text, which the renderer rule later
 * writes according to `info`.
 */
import type { MarkdownIt, Token } from 'markdown-it';
import { parseTodoReferenceHref } from '../../../common/markdown/todoReferences';

/** A no-break space stands for a blank that must survive at the end of a line. */
const MARKER = /^\[([ xX])\][ \u00a0]/;

/** `- [ ] text` and `- [x] text` */
export function taskListPlugin(md: MarkdownIt): void {
  md.core.ruler.after('inline', 'zezar_task_list', ({ tokens, Token }) => {
    // The innermost open list is last, so a task in a nested list marks that one and not the list
    // around it.
    const openLists: Token[] = [];
    for (const [index, token] of tokens.entries()) {
      if (/^(?:bullet|ordered)_list_open$/.test(token.type)) openLists.push(token);
      if (/^(?:bullet|ordered)_list_close$/.test(token.type)) openLists.pop();
      // An item's text is two tokens after its opening, behind `paragraph_open`. Tight lists have
      // that paragraph too, only hidden.
      if (token.type !== 'list_item_open' || tokens[index + 1]?.type !== 'paragraph_open') continue;
      const text = tokens[index + 2]?.children;
      if (text && markTask(token, text, new Token('task_checkbox', '', 0))) {
        openLists.at(-1)?.attrSet('class', 'contains-task-list');
      }
    }
  });
  md.renderer.rules.task_checkbox = (tokens, index) => {
    const attributes = tokens[index]?.info === 'done' ? 'checked aria-label="已完成"' : 'aria-label="未完成"';
    return `<span class="task-list-checkbox"><input type="checkbox" ${attributes}></span>`;
  };
}

function markTask(item: Token, text: Token[], checkbox: Token): boolean {
  const [first] = text;
  const match = first?.type === 'text' ? MARKER.exec(first.content) : null;
  if (!first || !match) return false;
  const isDone = match[1] !== ' ';
  first.content = first.content.slice(match[0].length);

  // Looked up after the marker is cut off and before the checkbox is added, since the link must be
  // the first visible token.
  const reference = findTodoReference(text);
  item.attrJoin('class', 'task-list-item');
  item.attrSet('data-checked', String(isDone));
  if (reference) item.attrSet('data-todo-ref', reference);
  checkbox.info = isDone ? 'done' : '';
  text.unshift(checkbox);
  return true;
}

/** A task is bound to a todo when it is a link to it and nothing else but pictures and files below. */
function findTodoReference(text: readonly Token[]): string {
  const fileIndex = text.findIndex(({ type }) => type === 'image');
  const words = fileIndex < 0 ? text : text.slice(0, fileIndex);
  const visible = words.filter(({ type, content }) => !/^(?:text|softbreak)$/.test(type) || content.trim());
  // The first `link_close` must also be the last token. Two links with a blank between them leave
  // six visible tokens with the first close at 2, not 5, so they give no reference.
  const isOneLink =
    visible[0]?.type === 'link_open' &&
    visible.findIndex((token) => token.type === 'link_close') === visible.length - 1;
  return isOneLink ? parseTodoReferenceHref(visible[0]?.attrGet('href') ?? '') : '';
}
