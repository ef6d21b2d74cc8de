import type { ChainedCommands, Editor } from '@tiptap/core';
import { insertDivider, insertTable } from '../../editor/toolbar/applyFormatAction';
import { promptInput } from '../../ui/notify/notify';
import { insertCallout } from '../blocks/insertCallout';
import { InsertionPlace } from '../uploads/InsertionPlace';
import type { SlashQuery } from './findSlashQuery';

const MOST_ROWS = 9;

export interface SlashCommand {
  readonly id: string;
  readonly title: string;
  readonly hint: string;
  /** Searched, and never shown. */
  readonly keywords: string;
  readonly run: (editor: Editor) => boolean;
}

/**
 * A tuple, so the order must agree with the destructuring in `SLASH_COMMANDS`. The labels are for
 * reading only: swapping two strings would still compile.
 */
type Row = readonly [id: string, title: string, hint: string, keywords: string, run: SlashCommand['run']];

const ROWS: readonly Row[] = [
  ['paragraph', '正文', '普通段落', 'text paragraph p', focused((chain) => chain.setParagraph())],
  ['h1', '标题 1', '大标题', 'heading h1 title', heading(1)],
  ['h2', '标题 2', '章节标题', 'heading h2 subtitle', heading(2)],
  ['h3', '标题 3', '小标题', 'heading h3', heading(3)],
  ['bullet', '项目符号列表', '无序列表', 'ul bullet list', focused((chain) => chain.toggleBulletList())],
  ['ordered', '编号列表', '有序列表', 'ol ordered list', focused((chain) => chain.toggleOrderedList())],
  ['task', '任务列表', '可勾选事项', 'todo task checkbox', focused((chain) => chain.toggleTaskList())],
  [
    'todo-reference',
    '引用待办',
    '插入已有的或新建一条，两边同步',
    'todo task 待办 任务 引用',
    todo('single'),
  ],
  ['todo-list-reference', '待办清单', '按这篇笔记或标签动态列出', 'todo list 待办 清单', todo('list')],
  ['quote', '引用', '突出一段话', 'quote blockquote', focused((chain) => chain.toggleBlockquote())],
  ['codeblock', '代码块', '多行代码', 'code pre', focused((chain) => chain.setCodeBlock())],
  ['table', '表格', '3 x 3 表格', 'table grid', focused(insertTable)],
  ['callout-note', '备注 Callout', '现代提示块', 'callout note info', callout('note')],
  ['callout-warning', '警告 Callout', '强调风险', 'callout warning danger', callout('warning')],
  ['hr', '分割线', '分隔内容', 'divider hr line', focused(insertDivider)],
  ['image', '图片链接', '插入图片 URL', 'image img picture', askForImage],
];

export const SLASH_COMMANDS: readonly SlashCommand[] = ROWS.map(([id, title, hint, keywords, run]) => ({
  id,
  title,
  hint,
  keywords,
  run,
}));

/** The rows of the menu. Those for todos are there only in an editor that can refer to them. */
export function matchSlashCommands({ schema }: Editor, query: string): SlashCommand[] {
  // An empty query fits every row. For "引用" both "引用待办" and "引用" fit, and the sort lifts the exact
  // title to the top while the others keep their order. It must come before the cut to nine, or an
  // exact title further down could be lost. Sorting in place is fine, as `filter` has made a new
  // array.
  const wanted = query.toLowerCase();
  // Who has typed a whole title presses Enter at once, and "引用" also begins another one.
  return SLASH_COMMANDS.filter(({ id }) => !id.startsWith('todo-') || 'todoListEmbed' in schema.nodes)
    .filter(({ title, hint, keywords }) => `${title} ${hint} ${keywords}`.toLowerCase().includes(wanted))
    .sort((one, other) => Number(other.title === query) - Number(one.title === query))
    .slice(0, MOST_ROWS);
}

/** Takes the slash and what was typed after it out of the text first. */
export function runSlashCommand(
  editor: Editor | null | undefined,
  slash: SlashQuery | null | undefined,
  command: SlashCommand | undefined,
): boolean {
  // Takes missing values, so callers can pass on the result of a search as it is; nothing is
  // deleted then.
  if (!editor || !slash || !command) return false;
  // Run as a chain of its own, so that the command starts from a state without the query.
  // `askForImage`, for one, reads the caret from it. In one chain with the command, the positions
  // in `slash.range` would have to be used before anything moves them.
  editor.chain().focus().deleteRange(slash.range).run();
  return command.run(editor);
}

/**
 * The chain is made at each run, since it starts from the state of that moment. This and the
 * helpers below are function declarations because `ROWS` calls them while the module loads, before
 * their lines are reached.
 */
function focused(add: (chain: ChainedCommands) => ChainedCommands): SlashCommand['run'] {
  return (editor) => add(editor.chain().focus()).run();
}

/**
 * A toggle: "/h2" within a heading of level 2 turns it back into a paragraph.
 */
function heading(level: 1 | 2 | 3): SlashCommand['run'] {
  return focused((chain) => chain.toggleHeading({ level }));
}

function callout(type: string): SlashCommand['run'] {
  return (editor) => insertCallout(editor, type);
}

/** The command comes with the node `todoListEmbed`. It opens a dialog, so the text isn't focused. */
function todo(kind: 'single' | 'list'): SlashCommand['run'] {
  return ({ commands }) => commands.requestTodoReference(kind);
}

function askForImage(editor: Editor): boolean {
  // Taken before the dialog opens, as the answer comes later and the caret may have moved by then.
  // `finally` releases it after an insertion, a cancelled dialog or an error alike.
  const place = new InsertionPlace(editor, editor.state.selection.from);
  void promptInput({
    title: '插入图片链接',
    placeholder: 'https://example.com/image.png',
    confirmText: '插入',
  })
    .then((src) => (src ? place.insert({ type: 'image', attrs: { src } }) : undefined))
    .finally(() => place.release());
  // Tells that the dialog was opened, not that an image went in. An empty answer inserts nothing.
  return true;
}
