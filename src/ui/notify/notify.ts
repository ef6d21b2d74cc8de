import { errorMessage } from '../../../common/errorMessage';

export type Severity = 'error' | 'warning' | 'success' | 'info';

export interface NotifyAction {
  readonly label: string;
  readonly onClick: () => void;
}

/** For a notice that doesn't stand at the top for the usual time. */
export interface ToastStay {
  /** In the middle of the lower edge, or at its right end. */
  readonly place: 'bottom' | 'corner';
  readonly ms: number;
}

export interface ToastEvent {
  readonly type: 'toast';
  readonly severity: Severity;
  readonly message: string;
  readonly stay?: ToastStay;
  readonly action?: NotifyAction;
  /** It stands until they close it. */
  readonly isToBeRead?: boolean;
}

interface ConfirmOptions {
  readonly title?: string;
  readonly message?: string;
  readonly confirmText?: string;
  /** Without any, there is only something to read. */
  readonly cancelText?: string;
  /** "mild" warns of something that destroys nothing. */
  readonly danger?: boolean | 'mild';
}

export interface ConfirmEvent extends Required<ConfirmOptions> {
  readonly type: 'confirm';
  readonly resolve: (isConfirmed: boolean) => void;
}

interface PromptOptions {
  readonly title?: string;
  readonly message?: string;
  readonly label?: string;
  readonly placeholder?: string;
  readonly defaultValue?: string;
  readonly confirmText?: string;
  readonly cancelText?: string;
}

export interface PromptEvent extends Required<PromptOptions> {
  readonly type: 'prompt';
  readonly resolve: (text: string | null) => void;
}

export type NotifyEvent = ToastEvent | ConfirmEvent | PromptEvent;

type Listener = (event: NotifyEvent) => void;

const listeners = new Set<Listener>();

/** Whoever subscribes draws the notices and questions. Returns how to stop. */
export function subscribeNotify(listener: Listener): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

export function notifyError(message?: unknown, stay?: ToastStay): void {
  showToast('error', message, stay);
}

export function notifyWarning(message?: unknown, stay?: ToastStay): void {
  showToast('warning', message, stay);
}

export function notifySuccess(message?: unknown, stay?: ToastStay): void {
  showToast('success', message, stay);
}

export function notifyInfo(message?: unknown): void {
  showToast('info', message);
}

/** A notice with one button. Without a page to show it, it is dropped: an alert box could not offer the action. */
export function notifyWithAction(
  message: unknown,
  action: NotifyAction,
  severity: Severity = 'success',
): void {
  if (message) tell({ type: 'toast', severity, message: String(message), action });
}

/** For what can come while the user is away, or types: it stands until they close it. */
export function notifyToBeRead(message: string, severity: Severity): void {
  if (listeners.size > 0) tell({ type: 'toast', severity, message, isToBeRead: true });
  else alertInWindow(message);
}

/** Whether a result is good. One that isn't is shown. */
export function reportResult(
  result: { readonly success?: boolean; readonly error?: unknown } | null | undefined,
  label: string,
): boolean {
  if (result && result.success !== false) return true;
  notifyError(`${label}失败：${result?.error || '未知原因'}`);
  return false;
}

/** Shows what was thrown, behind what it has brought about. With a button where the user can begin the work again. */
export function notifyFailure(error: unknown, outcome: string, retry?: () => void): void {
  const message = `${outcome}：${errorMessage(error) || '未知原因'}`;
  if (retry) notifyWithAction(message, { label: '重试', onClick: retry }, 'error');
  else notifyError(message);
}

/** Logs it, too. Answers that the result isn't good. */
export function reportFailure(error: unknown, label: string): false {
  console.error(`${label}失败:`, error);
  notifyFailure(error, `${label}失败`);
  return false;
}

export function confirmAction({
  title = '确认操作',
  message = '',
  confirmText = '确定',
  cancelText = '取消',
  danger = false,
}: ConfirmOptions = {}): Promise<boolean> {
  if (listeners.size === 0) return Promise.resolve(askWindow(message || title));
  return new Promise((resolve) => {
    tell({ type: 'confirm', title, message, confirmText, cancelText, danger, resolve });
  });
}

/** The text that was entered, without blanks around it, or null. */
export function promptInput({
  title = '请输入',
  message = '',
  label = '',
  placeholder = '',
  defaultValue = '',
  confirmText = '确定',
  cancelText = '取消',
}: PromptOptions = {}): Promise<string | null> {
  if (listeners.size === 0) return Promise.resolve(null);
  return new Promise((resolve) => {
    tell({
      type: 'prompt',
      title,
      message,
      label,
      placeholder,
      defaultValue,
      confirmText,
      cancelText,
      resolve,
    });
  });
}

/** All of it under one name, for code that loads this module late. */
export const notify = {
  notifyError,
  notifyWarning,
  notifySuccess,
  notifyInfo,
  notifyWithAction,
  reportResult,
  confirmAction,
  promptInput,
  subscribeNotify,
};

function showToast(severity: Severity, message: unknown, stay?: ToastStay): void {
  if (!message) return;
  const text = String(message);
  if (listeners.size > 0) tell({ type: 'toast', severity, message: text, stay });
  else alertInWindow(text);
}

function tell(event: NotifyEvent): void {
  for (const listener of listeners) listener(event);
}

function alertInWindow(text: string): void {
  try {
    window.alert(text);
  } catch (error) {
    console.error(text, error);
  }
}

function askWindow(question: string): boolean {
  try {
    return window.confirm(question);
  } catch (error) {
    console.error(question, error);
    return false;
  }
}
