/*
 * Runs a scheduled task as a turn in a conversation and tells the user of the outcome in a desktop
 * notification. A run checks that AI is switched on, sends the prompt, and tries again while the
 * network is missing; clicking the notification opens the conversation the run wrote to.
 */
import type { AutomationTask } from '../../../common/types/ai/automation';
import type { TaskOutcome } from '../../services/aichat/automation/AutomationScheduler';
import type { ConversationSessions } from '../../services/aichat/sessions/ConversationSessions';
import { chineseDateTime } from '../../services/aichat/utils/chineseTime';
import type { AIService } from '../../services/aiService/AIService';
import { NO_NETWORK } from '../../services/llm/errors';
import type { Core } from '../Core';

const USER_IS_AWAY =
  '（用户此刻不在对话里：直接把事情做完并给出结果，不要反问；需要写入的操作会生成确认卡，等用户回来确认。）';
const NOTICE_CHARS = 80;
/** What was missed runs right after a start or a sleep, when the network isn't there yet. */
const MOST_TRIES = 20;
/**
 * Twenty tries have at most 19 pauses between them, so about nine and a half minutes of waiting
 * besides the turns themselves.
 */
const PAUSE_MS = 30_000;

/** An ordinary turn in the task's own conversation: what it wants to change waits on cards. */
export async function runScheduledTask(
  task: AutomationTask,
  aiService: AIService,
  sessions: ConversationSessions,
): Promise<TaskOutcome> {
  const config = await aiService.getConfig();
  if (!config.success || !config.data.enabled) return { success: false, error: 'AI 功能未开启' };

  const title = titleOf(task);
  const text = `【定时任务「${task.title}」自动执行，现在是 ${chineseDateTime(Date.now())}】\n${task.prompt}\n\n${USER_IS_AWAY}`;
  // The task's id is the conversation's id as well, so repeated runs share one conversation, and
  // `notifyOfTask` can open it without being told more.
  const conversationId = task.id;
  const options = { scene: 'automation', requestPrefix: 'auto', fixedTitle: title } as const;
  const meta = { title, source: 'automation' } as const;
  let outcome = await sessions.send({ conversationId, meta, content: text, text, options });
  // The first send counts as try 1. Any error other than `NO_NETWORK` ends the loop and is
  // answered as it is.
  for (let tries = 1; !outcome.success && outcome.error === NO_NETWORK && tries < MOST_TRIES; tries++) {
    // `unref` lets the process end during a pause.
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS).unref());
    outcome = await sessions.retry({ conversationId, options });
  }
  return outcome;
}

export function notifyOfTask(task: AutomationTask, outcome: TaskOutcome, { shell, mainWindow }: Core): void {
  const onClick = () => {
    if (mainWindow.bringForward()) mainWindow.send('ai:open-conversation', { conversationId: task.id });
  };
  shell.notifications
    .show({ title: titleOf(task), body: describeOutcome(outcome), silent: false, onClick })
    .catch((error) => console.warn('[Main] 通知失败:', error));
}

export function describeOutcome({ success, content = '', error, pendingCards = 0 }: TaskOutcome): string {
  if (!success) return `没有完成：${(error || '未知原因').slice(0, NOTICE_CHARS)}`;
  // Marks become spaces before the lines are split, so a line of nothing but `---` turns blank and
  // is passed over: `---`, then `## Title`, gives `Title`. Hyphens and underscores within words
  // become spaces too.
  const lines = content.replace(/[#*>`_-]+/g, ' ').split('\n');
  const first = lines.map((line) => line.trim()).find(Boolean) ?? '已完成';
  // The limit of 80 holds for the line alone; the count of waiting cards comes on top.
  return (pendingCards > 0 ? `有 ${pendingCards} 项等你确认 · ` : '') + first.slice(0, NOTICE_CHARS);
}

function titleOf({ title }: AutomationTask): string {
  return `⏰ ${title}`;
}
