/*
 * Takes a widget's call from its name to its result. It finds out who is calling, looks the method
 * up in one table built from all areas, checks drafts and permissions, and only then runs the
 * call. Errors meant for the widget pass through with their code; others are wrapped in a plain
 * Error that keeps just the message and the cause.
 */
import { errorMessage } from '../../../../common/errorMessage';
import { fieldsOf } from '../../../../common/isRecord';
import type { WidgetPermission } from '../../../../common/types/widgets/widget';
import { isDraftId } from '../../../../common/widgetDraftId';
import { WIDGET_GONE } from '../StoredWidgets';
import { DRAFT_GONE } from '../WidgetDrafts';
import { orNotFound, WidgetError } from '../WidgetError';
import { aiCalls } from './ai';
import { clipboardCalls } from './clipboard';
import { dataCalls } from './data';
import { fileCalls } from './files';
import { netCalls } from './net';
import { noteCalls } from './notes';
import { reminderCalls } from './reminders';
import { stateCalls } from './state';
import { todoCalls } from './todos';
import type { CallServices, RuntimeContext, WidgetCall } from './types';

const PREVIEW_ONLY =
  '预览期间不会真正执行这个操作（修改笔记待办、调用 AI、联网、通知、文件、剪贴板）；请放到用户点击事件中，并处理失败';

/** All that a widget can ask of the core. */
export const CALLS: ReadonlyMap<string, WidgetCall> = new Map(
  [
    dataCalls,
    noteCalls,
    todoCalls,
    aiCalls,
    netCalls,
    reminderCalls,
    fileCalls,
    clipboardCalls,
    stateCalls,
  ].flatMap((area) => Object.entries(area)),
);

interface CallRequest {
  /** The id of an instance or of a draft. */
  readonly ref: string;
  readonly method: string;
  readonly params: unknown;
  readonly placement: string;
}

/** Nothing waits before the call itself does, so no check can be overtaken by another call. */
export async function handleCall(request: CallRequest, services: CallServices): Promise<unknown> {
  const { ref, method, params, placement } = request;
  try {
    // The ref itself becomes the scope, so a draft of a stored widget keeps its data apart from
    // that widget's instances.
    const caller = { ...findCaller(ref, services), scopeId: ref, placement };
    const call = CALLS.get(method);
    if (!call) throw new WidgetError('UNKNOWN_METHOD', `未知的组件调用：${method}`);
    // Calls without a permission, such as data.insert, skip both checks and also run in drafts and
    // before approval.
    if (call.permission) {
      // It does something outside the widget.
      if (caller.draft && call.asks !== 'data') throw new WidgetError('PREVIEW_ONLY', PREVIEW_ONLY);
      checkPermission(call.permission, caller, services);
    }
    // The await keeps a later rejection inside the try; returning the bare promise would bypass
    // the catch below.
    return await call.run(fieldsOf(params), caller, services);
  } catch (cause) {
    // The codes of the database and of the file system are none of a widget's.
    throw cause instanceof WidgetError ? cause : new Error(errorMessage(cause), { cause });
  }
}

function findCaller(ref: string, { drafts, dao, manifests }: CallServices) {
  if (isDraftId(ref)) {
    const { widgetId, manifest } = orNotFound(drafts.get(ref), DRAFT_GONE);
    // A draft that belongs to no stored widget goes by its own id, for example when quotas are
    // counted.
    return { widgetId: widgetId ?? ref, manifest, draft: true };
  }
  const { widgetId } = orNotFound(dao.getInstance(ref), '实例不存在或已删除');
  return { widgetId, manifest: orNotFound(manifests.get(widgetId), WIDGET_GONE), draft: false };
}

function checkPermission(
  permission: WidgetPermission,
  caller: RuntimeContext,
  { approvals }: CallServices,
): void {
  if (!caller.manifest.permissions.includes(permission)) {
    throw new WidgetError('PERMISSION_DENIED', `组件清单未声明权限 ${permission}`);
  }
  // Approval is asked for only after the manifest has been checked. Drafts are exempt, as they get
  // here only with calls that read data.
  if (!caller.draft && approvals.isPending(caller.widgetId)) {
    throw new WidgetError('PERMISSION_REQUIRED', '需要先授权这个组件');
  }
}
