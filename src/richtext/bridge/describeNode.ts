import { Fragment, type Node } from '@tiptap/pm/model';
import { isDocument, mediaKind } from '../../../common/markdown/storedFiles';
import { findFrontMatter } from '../../../common/markdown/withoutFrontMatter';
import { CALLOUT_LOOKS } from '../../markdown/dialect/calloutTypes';
import { parseHtml } from '../../markdown/paste/html/parseHtml';
import { useTodoCacheStore } from '../../store/todos/todoCache';
import { useStore } from '../../store/useStore';
import { resolveTodoListScope } from '../../utils/links/todoScopes';
import { isTodoDoneOnDay, todoDueDayLabel } from '../../utils/todos/todoDates';
import { textAttribute } from '../schema/attributes';
import { embedLabel } from '../schema/embeds';

/** In words what other programs can't show of a note: cards, files and the edges of boxes. Nothing for all else. */
export function describeNode(node: Node): Fragment | undefined {
  const { schema } = node.type;
  // ProseMirror refuses empty text nodes, so an empty string makes a paragraph without content.
  const paragraph = (text: string) => schema.node('paragraph', null, text ? schema.text(text) : []);
  switch (node.type.name) {
    case 'whiteboardEmbed':
      return Fragment.from(paragraph(findBoard(node)?.title || embedLabel(node)));
    case 'widgetEmbed':
      return Fragment.from(paragraph(embedLabel(node)));
    case 'todoListEmbed': {
      const items = listOpenTodos(node).map((text) => schema.node('taskItem', null, paragraph(text)));
      const list = items.length > 0 ? [schema.node('taskList', null, items)] : [];
      return Fragment.fromArray([paragraph(embedLabel(node)), ...list]);
    }
    case 'image': {
      const source = textAttribute(node, 'src');
      // Only documents and audio become words here. Other pictures are left to the caller.
      if (!isDocument(source) && mediaKind(source) !== 'audio') return undefined;
      // Without an alt text the last part of the path has to do: "files/2/plan.pdf" gives
      // "plan.pdf".
      return Fragment.from(paragraph(textAttribute(node, 'alt') || source.replace(/^.*\//, '')));
    }
    case 'verbatimBlock':
      return Fragment.fromArray(readVerbatim(textAttribute(node, 'source')).map(paragraph));
    case 'verbatimInline':
      return Fragment.empty;
    default:
      return undefined;
  }
}

export function findBoard(embed: Node) {
  const reference = textAttribute(embed, 'reference');
  // The reference is text, so an id of 12 is found by "12".
  return useStore
    .getState()
    .notes.find(({ id, sync_id }) => sync_id === reference || String(id) === reference);
}

/** As the card shows them. */
function listOpenTodos(embed: Node): string[] {
  const { todos } = useTodoCacheStore.getState();
  const listed = resolveTodoListScope(todos, textAttribute(embed, 'reference'), useStore.getState().notes);
  const open = listed.filter((todo) => !isTodoDoneOnDay(todo, new Date()));
  return open.map((todo) => `${todo.content} ${todoDueDayLabel(todo)}`.trim());
}

/** The lines that a reader sees of it. */
function readVerbatim(source: string): string[] {
  return readWords(source)
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
}

function readWords(source: string): string {
  // From ":::warning{open} Mind this" come the type "warning" and the title " Mind this". The dot
  // stops at a line break, so nothing below the first line gets in.
  const [box, type = '', title = ''] = /^:{3,}[ \t]*([\w-]*)(?:\{.*?\})?(.*)/.exec(source) ?? [];
  // A box without a title goes by the label of its type. An unknown type gives no words, and
  // readVerbatim then returns no lines.
  if (box !== undefined) return title.trim() || (CALLOUT_LOOKS.get(type)?.label ?? '');
  if (source.startsWith('<')) return parseHtml(source).content.textContent;
  // Front matter and link definitions such as "[a]: b" show nothing to a reader.
  const isForPrograms = findFrontMatter(source) !== '' || /^\[[^\]]+\]:/.test(source);
  return isForPrograms ? '' : source;
}
