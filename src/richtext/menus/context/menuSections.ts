/*
 * Turns the state of the editor into the captioned sections of the context menu. One builder for
 * each group decides by the selection which entries make sense there, and menuSections then drops
 * those the user didn't choose, along with sections left without entries. Labels, active marks and
 * disabled flags are a snapshot from the moment of building, while the commands read the editor
 * when they run. The order on screen is thus that of the builders, whatever the order of the
 * choice.
 */
import type { Editor } from '@tiptap/core';
import { isInTable } from '@tiptap/pm/tables';
import { requestLinkEdit } from '../../../api/requestLinkEdit';
import { useBookmarkStore } from '../../../store/useBookmarkStore';
import { menuKey } from '../../../ui/menus/menuKey';
import { copyCurrentBlock, deleteCurrentBlock, duplicateCurrentBlock } from '../../blocks/currentBlock';
import { insertCallout } from '../../blocks/insertCallout';
import { undoAboveBaseline } from '../../editor/undoBaseline';
import { isStoredNote } from '../../isStoredNote';
import { copyText } from '../copyText';
import { isAtLink, linkAddress, removeLink } from '../linkCommands';
import { bookmarkAtSelection } from './bookmarkAtSelection';
import { copySelection, cutSelection, pasteClipboard, pastePlainText } from './clipboardActions';
import { type ContextMenuItemId, DEFAULT_CONTEXT_MENU_ITEMS } from './contextMenuConfig';

/**
 * Several entries may share one item: "link" brings up to three and "table" five, which come and
 * go together in the settings.
 */
export interface MenuEntry {
  /** The choice in the settings that brings it. */
  readonly item: ContextMenuItemId;
  readonly label: string;
  readonly shortcut?: string;
  readonly active?: boolean;
  readonly danger?: boolean;
  readonly disabled?: boolean;
  /** May answer a promise, for which the menu waits. */
  readonly run: () => unknown;
}

interface MenuSection {
  readonly caption: string;
  readonly entries: readonly MenuEntry[];
}

export interface MenuContext {
  readonly editor: Editor;
  readonly noteId?: number | string | null;
  readonly blockSelectActive: boolean;
  readonly onToggleBlockSelect: () => void;
}

/** What the context menu holds at the selection, of the items that the user chose. No section is empty. */
export function menuSections(context: MenuContext, chosen: readonly string[] | null): MenuSection[] {
  const { editor } = context;
  // Null stands for a user who hasn't chosen yet and gets the defaults. An empty list is a choice
  // too, and leaves the menu empty. Ids that no entry has do no harm, since the set is just asked
  // about the entries that were built.
  const offered = new Set(chosen ?? DEFAULT_CONTEXT_MENU_ITEMS);
  return [
    { caption: '', entries: bookmarkEntries(context) },
    { caption: '编辑', entries: editEntries(editor) },
    { caption: '格式', entries: formatEntries(editor) },
    { caption: '块', entries: [...conversionEntries(editor), ...blockEntries(context)] },
    { caption: '表格', entries: tableEntries(editor) },
  ]
    .map(({ caption, entries }) => ({ caption, entries: entries.filter(({ item }) => offered.has(item)) }))
    .filter(({ entries }) => entries.length > 0);
}

/**
 * The place is worked out when the entry is run, not when the menu is built. With no text at the
 * selection or after it there is no bookmark, and the run does nothing.
 */
function bookmarkEntries({ editor, noteId }: MenuContext): MenuEntry[] {
  if (!isStoredNote(noteId)) return [];
  const run = () => {
    const bookmark = bookmarkAtSelection(editor.state);
    if (bookmark) useBookmarkStore.getState().addBookmark(noteId, bookmark);
  };
  return [{ item: 'bookmark', label: '添加书签', run }];
}

function editEntries(editor: Editor): MenuEntry[] {
  // Cut and copy stay in the menu without a selection, but dimmed, unlike the formats, which are
  // left out.
  const disabled = editor.state.selection.empty;
  return [
    { item: 'undo', label: '撤销', shortcut: menuKey('Z'), run: () => undoAboveBaseline(editor) },
    {
      item: 'redo',
      label: '重做',
      shortcut: menuKey('Z', { withShift: true }),
      run: () => focused(editor).redo().run(),
    },
    { item: 'cut', label: '剪切', shortcut: menuKey('X'), disabled, run: () => cutSelection(editor) },
    { item: 'copy', label: '复制', shortcut: menuKey('C'), disabled, run: () => copySelection(editor) },
    { item: 'paste', label: '粘贴', shortcut: menuKey('V'), run: () => pasteClipboard(editor) },
    {
      item: 'pastePlain',
      label: '无格式粘贴',
      shortcut: menuKey('V', { withShift: true }),
      run: () => pastePlainText(editor),
    },
    {
      item: 'selectAll',
      label: '全选',
      shortcut: menuKey('A'),
      run: () => focused(editor).selectAll().run(),
    },
  ];
}

/**
 * A bare caret gets formats when it is at a link, because the link can be edited, copied or
 * removed without selecting it. The other marks come along then.
 */
function formatEntries(editor: Editor): MenuEntry[] {
  const isInLink = isAtLink(editor);
  if (editor.state.selection.empty && !isInLink) return [];
  // The id of the item is also the name of the mark in the schema, for the toggle as for the
  // active state. Renaming one means renaming the other.
  const mark = (item: ContextMenuItemId, label: string, shortcut?: string): MenuEntry => {
    const run = () => focused(editor).toggleMark(item).run();
    return { item, label, shortcut, active: editor.isActive(item), run };
  };
  // Both carry the item "link", so whoever turned links off in the settings doesn't get them
  // either.
  const ofLink: MenuEntry[] = [
    { item: 'link', label: '复制链接', run: () => copyText(linkAddress(editor)) },
    { item: 'link', label: '移除链接', run: () => removeLink(editor) },
  ];
  // The link entry takes its active state from the helper but replaces its run: a link needs an
  // address, which a plain toggle couldn't supply.
  return [
    mark('bold', '加粗', menuKey('B')),
    mark('italic', '斜体', menuKey('I')),
    mark('code', '行内代码', menuKey('E')),
    { ...mark('link', isInLink ? '编辑链接' : '添加链接'), run: () => requestLinkEdit(editor) },
    ...(isInLink ? ofLink : []),
  ];
}

/**
 * Here too the item is both the id in the settings and the name of the node that is looked up as
 * active.
 */
const WRAPPERS = [
  { item: 'bulletList', label: '项目符号列表', command: 'toggleBulletList' },
  { item: 'orderedList', label: '编号列表', command: 'toggleOrderedList' },
  { item: 'taskList', label: '任务列表', command: 'toggleTaskList' },
  { item: 'blockquote', label: '引用', command: 'toggleBlockquote' },
] as const;

/**
 * A caret in a plain paragraph gets no conversions. In a heading, list or quote a caret is enough,
 * as there is something to turn back. A heading of any level counts: in one of level 3 both
 * heading entries appear, neither of them active.
 */
function conversionEntries(editor: Editor): MenuEntry[] {
  const isInBlock = editor.isActive('heading') || WRAPPERS.some(({ item }) => editor.isActive(item));
  if (editor.state.selection.empty && !isInBlock) return [];
  const heading = (level: 1 | 2): MenuEntry => ({
    item: `heading${level}`,
    label: `转为标题 ${level}`,
    active: editor.isActive('heading', { level }),
    // Choosing the level that the block already has turns it back into a paragraph.
    run: () => focused(editor).toggleHeading({ level }).run(),
  });
  return [
    heading(1),
    heading(2),
    ...WRAPPERS.map(({ item, label, command }) => ({
      item,
      label,
      active: editor.isActive(item),
      run: () => focused(editor)[command]().run(),
    })),
    {
      item: 'paragraph',
      label: '转为正文',
      // The lines of a list or a quote are paragraphs too, but nobody would call them plain text.
      active: !isInBlock && editor.isActive('paragraph'),
      run: () => focused(editor).setParagraph().run(),
    },
  ];
}

function blockEntries({ editor, blockSelectActive, onToggleBlockSelect }: MenuContext): MenuEntry[] {
  const blockSelect: MenuEntry = {
    item: 'blockSelect',
    label: blockSelectActive ? '退出块多选' : '进入块多选',
    active: blockSelectActive,
    run: onToggleBlockSelect,
  };
  // Block selection can be started or left without selected text, while the entries for the
  // current block wait for a selection.
  if (editor.state.selection.empty) return [blockSelect];
  return [
    { item: 'callout', label: '插入 Callout', run: () => insertCallout(editor) },
    blockSelect,
    { item: 'copyBlock', label: '复制当前块', run: () => copyCurrentBlock(editor) },
    { item: 'duplicateBlock', label: '复制一份当前块', run: () => duplicateCurrentBlock(editor) },
    { item: 'deleteBlock', label: '删除当前块', danger: true, run: () => deleteCurrentBlock(editor) },
  ];
}

const TABLE_COMMANDS = [
  ['下方插入行', 'addRowAfter'],
  ['右侧插入列', 'addColumnAfter'],
  ['删除当前行', 'deleteRow'],
  ['删除当前列', 'deleteColumn'],
  ['删除表格', 'deleteTable'],
] as const;

/**
 * The five entries share the item "table". Those whose command starts with "delete" are shown as
 * dangerous, so a new command takes its tone from its name.
 */
function tableEntries(editor: Editor): MenuEntry[] {
  if (!isInTable(editor.state)) return [];
  return TABLE_COMMANDS.map(([label, command]) => ({
    item: 'table',
    label,
    danger: command.startsWith('delete'),
    run: () => focused(editor)[command]().run(),
  }));
}

/**
 * Starts a new chain for each run. The focus goes back to the text in the same chain as the
 * command, so that typing can go on after the menu closes.
 */
function focused(editor: Editor) {
  return editor.chain().focus();
}
