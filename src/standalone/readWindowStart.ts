import type { AppBridge } from '../../common/bridge';
import { isRecord } from '../../common/isRecord';
import type { FocusSession } from '../../common/types/todos/focusSession';
import type { TodoReminder } from '../../common/types/todos/todoReminder';

/** A card that lies on the desktop, among the others there. */
type CardPlace = {
  readonly key: string | null;
  readonly layer: string | null;
};

/** What a secondary window was opened for. */
export type WindowStart =
  | {
      readonly windowType: 'note';
      readonly windowData: { readonly noteId: number; readonly minibarMode: boolean };
    }
  | {
      readonly windowType: 'todo';
      readonly windowData: { readonly minibarMode: boolean; readonly [name: string]: unknown };
    }
  | {
      readonly windowType: 'widget';
      readonly windowData: CardPlace & {
        readonly instanceId: string;
        readonly size: 'compact' | 'medium';
        readonly desktop: boolean;
      };
    }
  | { readonly windowType: 'home-card'; readonly windowData: CardPlace & { readonly cardId: string } }
  | { readonly windowType: 'external-file'; readonly windowData: { readonly path: string } }
  | { readonly windowType: 'database-wait' | 'takeover-wait'; readonly windowData: null }
  | { readonly windowType: 'focus'; readonly windowData: FocusSession }
  | { readonly windowType: 'reminder'; readonly windowData: TodoReminder };

/** Why a window can't show what it was opened for, in words for the user. */
export class StartFailure extends Error {}

type GetInitData = AppBridge['window']['getInitData'];

/** Reads the address of the window, and asks the core for what was too large for it. */
export async function readWindowStart(
  query: URLSearchParams,
  getInitData: GetInitData,
): Promise<WindowStart> {
  // The address comes first, so getInitData is called only for a type whose data isn't in it. A
  // known type that lacks its parameter, such as type=note without noteId, falls through both
  // functions and fails on the next line.
  const start = readAddress(query) ?? (await fetchStart(query, getInitData));
  if (!start) throw new StartFailure('无效的窗口参数');
  return start;
}

function readAddress(query: URLSearchParams): WindowStart | undefined {
  const windowType = query.get('type');
  const place = { key: query.get('key'), layer: query.get('layer') };
  const [noteId, instanceId, cardId, path] = ['noteId', 'instanceId', 'cardId', 'path'].map((name) =>
    query.get(name),
  );
  // An empty parameter counts as absent, but noteId=0 passes, because the text "0" is truthy.
  if (windowType === 'note' && noteId) {
    return { windowType, windowData: { noteId: readNoteId(noteId), minibarMode: isMinibar(query) } };
  }
  if (windowType === 'widget' && instanceId) {
    // A missing or unknown size becomes medium instead of failing the window.
    const size = query.get('size') === 'compact' ? 'compact' : 'medium';
    return { windowType, windowData: { instanceId, size, desktop: isDesktopCard(query), ...place } };
  }
  if (windowType === 'home-card' && cardId) return { windowType, windowData: { cardId, ...place } };
  if (windowType === 'database-wait' || windowType === 'takeover-wait')
    return { windowType, windowData: null };
  if (windowType === 'external-file' && path) return { windowType, windowData: { path } };
  return undefined;
}

async function fetchStart(
  query: URLSearchParams,
  getInitData: GetInitData,
): Promise<WindowStart | undefined> {
  const windowType = query.get('type');
  if (windowType === 'todo') {
    const data = await fetchData(getInitData, isRecord, '无法加载Todo数据', '加载Todo数据时出错');
    // minibarMode comes last, so the address decides even if the data has a field of that name.
    return { windowType, windowData: { ...data, minibarMode: isMinibar(query) } };
  }
  if (windowType === 'focus') {
    const windowData = await fetchData(getInitData, isSession, '无法加载专注会话', '加载专注会话时出错');
    return { windowType, windowData };
  }
  if (windowType === 'reminder') {
    const windowData = await fetchData(getInitData, isReminder, '无法加载待办提醒', '加载待办提醒时出错');
    return { windowType, windowData };
  }
  return undefined;
}

/** Whether the window lies on the desktop, beneath the others. */
export const isDesktopCard = (query: URLSearchParams) => query.get('desktop') === '1';
const isMinibar = (query: URLSearchParams) => query.get('minibarMode') === 'true';

function readNoteId(text: string): number {
  const id = Number(text);
  // Number gives NaN for 12abc, which is refused here just like 1.5.
  if (!Number.isInteger(id)) throw new StartFailure('无效的窗口参数: noteId');
  return id;
}

/** The core gives the data of a window out once. */
async function fetchData<Data>(
  getInitData: GetInitData,
  isData: (value: unknown) => value is Data,
  missing: string,
  failed: string,
): Promise<Data> {
  // A rejected call is told apart from an answer that is unsuccessful or of the wrong shape: each
  // has its own text for the user, and the cause is kept for the console.
  const answer = await getInitData().catch((cause: unknown) => {
    throw new StartFailure(failed, { cause });
  });
  if (!answer.success || !isData(answer.data)) throw new StartFailure(missing, { cause: answer });
  return answer.data;
}

const isSession = (value: unknown): value is FocusSession => isRecord(value) && 'todoId' in value;
const isReminder = (value: unknown): value is TodoReminder => isRecord(value) && isRecord(value.todo);
