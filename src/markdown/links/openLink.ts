import { decodePercent } from '../../../common/markdown/decodePercent';
import { findBridge, requireBridge } from '../../api/bridge';
import { fetchTodos } from '../../api/todos';
import { findTodoByRef } from '../../store/todos/todoCache';
import { openWidgetInstance } from '../../store/widgets';
import { notifyError, notifyFailure, reportResult } from '../../ui/notify/notify';
import { fileUrlToPath } from '../../utils/links/linkTargets';
import { requestOpenTodo, requestOpenTodoList } from '../../utils/todos/todoEvents';
import { normalizeLinkHref } from './normalizeLinkHref';
import { isNoteWindow, openNote } from './openNote';

const ITEM_LINK = /^app:\/\/(widget|todo-list|todo|note|whiteboard)\/+([^?#]*)/i;

export const NO_TARGET = '这个地址在这里打不开，请检查链接';

/**
 * Opens whatever a link leads to. Answers false when it is none, or when its note or todo isn't there. It rejects when the
 * core couldn't be asked.
 */
export async function openLink(value: unknown): Promise<boolean> {
  const address = normalizeLinkHref(value);
  if (!address) return false;
  const [, kind, path = ''] = ITEM_LINK.exec(address) ?? [];
  if (kind) return openItem(kind.toLowerCase(), decodePercent(path));

  if (/^file:/i.test(address)) {
    reportResult(await requireBridge().system.openPath(fileUrlToPath(address)), '打开');
  } else if (/^app:/i.test(address)) await openStoredFile(address);
  else await openOutside(address);
  return true;
}

/** For a link that the user presses: what doesn't open says why. */
export async function followLink(value: unknown): Promise<void> {
  try {
    if (await openLink(value)) return;
    const isItem = ITEM_LINK.test(normalizeLinkHref(value));
    notifyError(isItem ? '引用内容已删除或尚未同步' : NO_TARGET);
  } catch (error) {
    notifyFailure(error, '打开失败');
  }
}

async function openItem(kind: string, reference: string): Promise<boolean> {
  if (kind === 'widget') return openWidget(reference);
  if (kind === 'todo') return openTodo(reference);
  if (kind !== 'todo-list') return openNote(reference);
  requestOpenTodoList(reference);
  return true;
}

/** A note's window has no page for widgets: there the instance gets a window of its own, as another note does. */
async function openWidget(instanceId: string): Promise<boolean> {
  if (!isNoteWindow()) return openWidgetInstance(instanceId);
  const bridge = requireBridge();
  if (!(await bridge.widgets.getInstance(instanceId)).success) return false;
  await bridge.createWidgetWindow(instanceId);
  return true;
}

async function openTodo(reference: string): Promise<boolean> {
  const todo = findTodoByRef(await fetchTodos({ includeCompleted: true }), reference);
  if (todo) requestOpenTodo(todo);
  return todo !== undefined;
}

async function openStoredFile(address: string): Promise<void> {
  // The core looks the name up letter by letter.
  const path = decodePercent(address.slice('app://'.length));
  reportResult(await requireBridge().attachments.open(path), '打开');
}

async function openOutside(address: string): Promise<void> {
  const system = findBridge()?.system;
  if (system) reportResult(await system.openExternal(address), '打开');
  else window.open(address, '_blank', 'noopener,noreferrer');
}
