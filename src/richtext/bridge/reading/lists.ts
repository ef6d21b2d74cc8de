import { type Attrs, Fragment, type Node, type Schema } from '@tiptap/pm/model';
import type { Token } from 'markdown-it';
import { parseTodoReferenceHref } from '../../../../common/markdown/todoReferences';
import { textAttribute } from '../../schema/attributes';
import { plainText } from '../../schema/plainText';
import { isBlank } from '../isEmptyParagraph';
import { createTextblocks } from './textblocks';

const BOX = /^\[([ xX])\](?:[ \u00a0]|(?=\n|$))/;

/** Takes "[ ] " off the text of an item, and answers whether it was ticked. Nothing for an item that is no task. */
export function takeTaskBox({ content, children }: Token): boolean | undefined {
  const [box, tick] = BOX.exec(content) ?? [];
  const first = children?.[0];
  if (!box || first?.type !== 'text' || !first.content.startsWith(box.slice(0, 3))) return undefined;
  first.content = first.content.slice(box.length);
  return tick !== ' ';
}

/** The link to a todo stands before the pictures and files of the task. */
export function readTaskItem(
  schema: Schema,
  checked: boolean | null,
  line: readonly Node[],
  below: readonly Node[],
): Node {
  const blockIndex = line.findIndex((node) => !node.isInline);
  const words = blockIndex < 0 ? line : line.slice(0, blockIndex);
  const todoRef = findTodoReference(words) || null;
  const text = todoRef ? [...withoutMarks(schema, words), ...line.slice(words.length)] : line;
  const blocks = createTextblocks(text, schema.node('paragraph'));
  return createItem(schema, 'taskItem', { checked, todoRef }, [...blocks, ...below]);
}

/** A link to a todo that is alone in its paragraph is a task. The text has no box for it, which shows what the todo says. */
export function readLoneTodoLink(schema: Schema, content: readonly Node[]): Node | undefined {
  const reference = findTodoReference(content);
  if (!reference) return undefined;
  return schema.node('taskList', null, readTaskItem(schema, null, content, []));
}

/** An empty paragraph goes before a first block that an item can't begin with. It is not written. */
export function createItem(
  schema: Schema,
  name: string,
  attrs: Attrs | null,
  content: readonly Node[],
): Node {
  const [first] = content;
  const mayBegin = first && schema.nodes[name]?.contentMatch.matchType(first.type);
  return schema.node(name, attrs, mayBegin ? content : [schema.node('paragraph'), ...content]);
}

/** A list holds either tasks or other items, so one with both is parted into runs. Only a numbered one has a `start`. */
export function createLists(
  schema: Schema,
  items: readonly Node[],
  attrs: { readonly tight: boolean; readonly start: number | undefined },
): Node[] {
  const runs: Node[][] = [];
  for (const item of items) {
    const run = runs.at(-1);
    if (run?.[0]?.type === item.type) run.push(item);
    else runs.push([item]);
  }
  const plainList = attrs.start === undefined ? 'bulletList' : 'orderedList';
  return runs.map((run) =>
    schema.node(run[0]?.type.name === 'taskItem' ? 'taskList' : plainList, attrs, run),
  );
}

function findTodoReference(content: readonly Node[]): string {
  const targets = content
    .filter((node) => !isBlank(node))
    .map(({ marks }) => marks.find(({ type }) => type.name === 'link'))
    .map((link) => (link ? textAttribute(link, 'href') : ''));
  const [target = ''] = targets;
  return targets.every((other) => other === target) ? parseTodoReferenceHref(target) : '';
}

function withoutMarks(schema: Schema, content: readonly Node[]): Node[] {
  const text = plainText(Fragment.fromArray([...content]))
    .replaceAll('\n', ' ')
    .trim();
  return text ? [schema.text(text)] : [];
}
