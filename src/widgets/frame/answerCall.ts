import { errorMessage } from '../../../common/errorMessage';
import { isRecord } from '../../../common/isRecord';
import {
  type CallAnswer,
  type CallParams,
  TEXT_LIMITS,
  type WidgetEnv,
} from '../../../common/widgetFrame/messages';
import { requireBridge } from '../../api/bridge';
import { openNoteByRef, openNoteInMain } from '../../store/widgets/openNoteByRef';
import { confirmAction, notifyError, notifyInfo, notifySuccess, notifyWarning } from '../../ui/notify/notify';
import type { WidgetFrameReport } from './frameTypes';
import { readText } from './readFrameMessage';

/** Who calls, as the page knows it. */
export interface Caller {
  readonly env: WidgetEnv;
  readonly widgetName?: string;
  readonly isMainWindow: boolean;
  readonly onEvent?: (report: WidgetFrameReport) => void;
}

const LIMITS = { toast: 300, question: 500, noteId: 200 } as const;

const TOASTS = new Map<unknown, (message: string) => void>([
  ['error', notifyError],
  ['warning', notifyWarning],
  ['success', notifySuccess],
]);

/** The page answers calls for its interface itself, and the core all others. Never throws. */
export async function answerCall(method: unknown, params: CallParams, caller: Caller): Promise<CallAnswer> {
  if (typeof method !== 'string') return failure('INVALID', '非法调用');
  try {
    if (!method.startsWith('ui.')) return await askCore(method, params, caller.env);
    const answer = caller.env.surface === 'probe' ? answerUnseen : answerOnScreen;
    const result = await answer(method, params, caller);
    return result === undefined ? failure('UNKNOWN_METHOD', `未知的组件调用：${method}`) : { result };
  } catch (error) {
    const code = isRecord(error) && typeof error.code === 'string' ? error.code : 'ERROR';
    return failure(code, errorMessage(error));
  }
}

async function askCore(method: string, params: CallParams, env: WidgetEnv): Promise<CallAnswer> {
  const answer = await requireBridge().widgets.rpc(env.instanceId, method, params, {
    placement: env.surface,
  });
  return answer.success
    ? { result: answer.data }
    : failure(answer.code ?? 'ERROR', answer.error || '调用失败');
}

async function answerOnScreen(method: string, params: CallParams, caller: Caller) {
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
      return confirmAction({
        title: caller.widgetName || '组件',
        message: readText(params.message, LIMITS.question),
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
  return method !== 'ui.confirm';
}

function failure(code: string, message: string): CallAnswer {
  return { error: { message, code } };
}
