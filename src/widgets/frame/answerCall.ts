/*
 * Turns one call from a widget's document into an answer that holds either a result or an error
 * with a code. Methods that start with "ui." go to the page's own handlers, and on the surface
 * "probe" to one that shows nothing. The others pass through askCore, which brings the parameters
 * into plain JSON and looks for forbidden hosts before it asks the core. Whatever fails on the way
 * ends in the one catch of answerCall.
 */
import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import type { WidgetSummary } from '../../../common/types/widgets/widgetSummary';
import {
  type CallAnswer,
  type CallParams,
  TEXT_LIMITS,
  type WidgetEnv,
} from '../../../common/widgetFrame/messages';
import { requireBridge } from '../../api/bridge';
import { openNoteByRef, openNoteInMain } from '../../store/widgets/openNoteByRef';
import { notifyError, notifyInfo, notifySuccess, notifyWarning } from '../../ui/notify/notify';
import { askForWidget } from './askForWidget';
import { findForbiddenHosts } from './findForbiddenHosts';
import type { WidgetFrameReport } from './frameTypes';
import { readText } from './readFrameMessage';
import { toJsonParams } from './toJsonParams';

/** Who calls, as the page knows it. */
export interface Caller {
  readonly env: WidgetEnv;
  /** Unknown for a draft. */
  readonly widget?: WidgetSummary;
  readonly isMainWindow: boolean;
  readonly onEvent?: (report: WidgetFrameReport) => void;
}

/** The caller of one call, whose document may be gone before the answer. */
interface Asker extends Caller {
  readonly isGone: () => boolean;
}

const LIMITS = { toast: 300, question: 500, noteId: 200 } as const;

/**
 * A Map finds only what was put in, so a widget that sends "constructor" as its type gets the
 * plain notice like any other unknown type.
 */
const TOASTS = new Map<unknown, (message: string) => void>([
  ['error', notifyError],
  ['warning', notifyWarning],
  ['success', notifySuccess],
]);

/** The page answers calls for its interface itself, and the core all others. Never throws. */
export async function answerCall(method: unknown, params: CallParams, caller: Asker): Promise<CallAnswer> {
  if (typeof method !== 'string') return failure('INVALID', '非法调用');
  try {
    // Without this await a rejected askCore would leave the try block before the catch could turn
    // it into an answer.
    if (!isForPage(method)) return await askCore(method, params, caller);
    const answer = caller.env.surface === 'probe' ? answerUnseen : answerOnScreen;
    const result = await answer(method, params, caller);
    // Only undefined stands for an unknown method. A "no" to a question is false and goes back as
    // a result.
    return result === undefined ? failure('UNKNOWN_METHOD', `未知的组件调用：${method}`) : { result };
  } catch (error) {
    const code = isRecord(error) && typeof error.code === 'string' ? error.code : 'ERROR';
    return failure(code, errorMessage(error));
  }
}

export function isForPage(method: unknown): boolean {
  // A method that is no text counts as the page's, so useFrameConnection counts it among the
  // appearances.
  return typeof method !== 'string' || method.startsWith('ui.');
}

async function askCore(method: string, given: CallParams, caller: Caller): Promise<CallAnswer> {
  // The plain copy comes first, so that the hosts are looked for in the same values that the core
  // receives.
  const params = toJsonParams(given);
  if (!params)
    return failure('INVALID_PARAMS', '参数必须能写成 JSON，嵌套不超过 100 层，总共不超过 20 万个值');
  const hosts = await findForbiddenHosts(method, params, caller);
  if (hosts.length > 0) {
    const message = `能读取笔记或待办的组件，只能写入来自已允许网站的图片和录音：${hosts.join('、')} 未经允许`;
    return failure('NET_HOST_NOT_ALLOWED', message);
  }
  const { instanceId, surface } = caller.env;
  const answer = await requireBridge().widgets.rpc(instanceId, method, params, { placement: surface });
  // An empty error text gives way to the general one, but an empty code is kept.
  return answer.success
    ? { result: answer.data }
    : failure(answer.code ?? 'ERROR', answer.error || '调用失败');
}

async function answerOnScreen(method: string, params: CallParams, caller: Asker) {
  switch (method) {
    case 'ui.openNote': {
      const ref = readText(params.id, LIMITS.noteId);
      // A search may have left the note out of the main window's list.
      return (caller.isMainWindow && openNoteByRef(ref)) || openNoteInMain(ref);
    }
    case 'ui.toast':
      (TOASTS.get(params.type) ?? notifyInfo)(readText(params.message, LIMITS.toast));
      return true;
    case 'ui.confirm':
      // The instances of one widget share its id, and with it the single open question and the
      // pause after a "no". Without a widget the instance's id takes that part.
      return askForWidget({
        widgetId: caller.widget?.id ?? caller.env.instanceId,
        title: caller.widget?.name || '组件',
        message: readText(params.message, LIMITS.question),
        isGone: caller.isGone,
      });
    default:
      return undefined;
  }
}

/** A draft under test shows the user nothing. What it would have shown as an error counts as one. */
function answerUnseen(method: string, params: CallParams, { onEvent }: Caller): boolean {
  if (method === 'ui.toast' && params.type === 'error') {
    const message = readText(params.message, TEXT_LIMITS.errorMessage) || '组件操作失败';
    onEvent?.({ type: 'error', message, stack: '', at: Date.now() });
  }
  // A question gets "no" without being asked. Other "ui." calls get true, even those that
  // answerOnScreen doesn't know.
  return method !== 'ui.confirm';
}

function failure(code: string, message: string): CallAnswer {
  return { error: { message, code } };
}
