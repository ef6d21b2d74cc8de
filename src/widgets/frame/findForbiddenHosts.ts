import { fieldsOf } from '../../../common/isRecord';
import type { WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import { hostAllowed } from '../../../common/widgetFrame/hostAllowed';
import type { CallParams, WidgetEnv } from '../../../common/widgetFrame/messages';
import { requireBridge } from '../../api/bridge';
import { fetchTodos } from '../../api/todos';
import { readsTexts } from './textAccess';

/** What calls write into texts that load their web pictures by themselves. */
const WRITTEN_TEXTS: ReadonlyMap<string, string> = new Map([
  ['notes.create', 'content'],
  ['notes.update', 'content'],
  ['todos.create', 'description'],
  ['todos.update', 'description'],
]);

interface Writer {
  readonly env: WidgetEnv;
  /** Missing when it could not be read, and then nothing is allowed. */
  readonly widget?: WidgetSummary;
}

/**
 * The hosts from which a widget's text would load something new though the user has not allowed them. A widget that
 * reads notes or todos could send their words there in the address of a picture. Others have nothing to send.
 */
export async function findForbiddenHosts(
  method: string,
  params: CallParams,
  { env, widget }: Writer,
): Promise<readonly string[]> {
  const field = WRITTEN_TEXTS.get(method);
  const text = field && params[field];
  // Drafts write nothing.
  if (!text || env.draft || (widget && !readsTexts(widget.manifest))) return [];
  // The core joins the texts of a list, and so could build an address that was never looked at.
  if (typeof text !== 'string') throw new TypeError(`${field} 必须是文字`);

  const allowed = widget?.network.hosts.filter((host) => !widget.network.pending.includes(host)) ?? [];
  // The notes' renderer is large, and most widgets do without it.
  const { addedWebHosts } = await import('../../richtext/addedWebHosts');
  const listForbidden = (before: string) =>
    addedWebHosts(before, text).filter((host) => !hostAllowed(host, allowed));
  if (listForbidden('').length === 0) return [];
  return listForbidden(await readStored(method, params.id, env.instanceId));
}

async function readStored(method: string, id: unknown, instanceId: string): Promise<string> {
  if (method === 'notes.update') {
    // As the widget itself reads it: a text that it may not read is none that it has kept.
    const answer = await requireBridge().widgets.rpc(instanceId, 'notes.get', { id });
    return answer.success ? String(fieldsOf(answer.data).content ?? '') : '';
  }
  if (method !== 'todos.update') return '';
  const todos = await fetchTodos({ includeCompleted: true });
  return todos.find((todo) => todo.id === Number(id))?.description ?? '';
}
