import type { WidgetItem } from '../../../common/types/widgets/widget';
import type { CommandOptions } from '../main/assistantRequests';
import { useStore } from '../useStore';

type NamedWidget = Pick<WidgetItem, 'id' | 'name'>;

interface WidgetError {
  readonly message: string;
  readonly stack?: string;
}

const MAX_ERRORS = 5;
const MAX_STACK_LINES = 3;

/** Hands a text to the assistant, which sends it at once only if told to: otherwise the user completes it. */
export function askAi(text: string, options?: CommandOptions): void {
  openAiPanel();
  useStore.getState().aiDispatchCommand(text, { autoSend: false, ...options });
}

/** The floating panel, or the assistant's own page for those who have switched the panel off. */
export function openAiPanel(): void {
  const { aiCommandCenterEnabled, setAiCommandCenterOpen, setCurrentView } = useStore.getState();
  if (aiCommandCenterEnabled) setAiCommandCenterOpen(true);
  else setCurrentView('ai');
}

export function askAiToCreateWidget(): void {
  askAi('帮我做一个组件：');
}

export function askAiToEditWidget({ id, name }: NamedWidget, previewInstanceId?: string | null): void {
  const preview = previewInstanceId ? `，预览用实例 ID：${previewInstanceId}` : '';
  askAi(`修改组件「${name}」（组件 ID：${id}${preview}）：`);
}

export function askAiToFixWidget(
  { id, name }: NamedWidget,
  instanceId: string,
  errors: readonly WidgetError[],
): void {
  const heading = `组件「${name}」（组件 ID：${id}，实例 ID：${instanceId}）运行时出错了，请修复：`;
  const lines = errors.slice(0, MAX_ERRORS).map(({ message, stack }, index) => {
    const place = stack ? `\n${stack.split('\n').slice(0, MAX_STACK_LINES).join('\n')}` : '';
    return `${index + 1}. ${message}${place}`;
  });
  // The widget's author wrote the name and the errors.
  askAi([heading, ...lines].join('\n'), { autoSend: true, ownText: '组件运行时出错了，请修复' });
}
