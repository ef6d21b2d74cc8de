/*
 * Turns the code on a card into a saved widget version. The card is taken from the core, its code
 * becomes a draft, the draft is tried in a preview unless it is a reused one, and only then is it
 * saved. The stages go to the widget progress store along the way. A failure before the save
 * throws, and the task can be stopped until the commit begins.
 */
import { startOfText } from '../../../common/cutText';
import type { PendingAction, ToolArguments } from '../../../common/types/ai/conversation';
import type { DraftAnswer } from '../../../common/types/widgets/widgetSummary';
import { requireBridge } from '../../api/bridge';
import { requireData } from '../../api/requireData';
import { checkWidgetPreview } from '../../utils/widgets/checkWidgetPreview';
import type { ActionTask } from './actionTasks';
import { consumeAction, type Executed } from './execution';
import { useWidgetProgressStore } from './progressStores';
import { readText } from './toolArguments';

/**
 * How many preview problems the error message quotes; the others are left out.
 */
const NAMED_PROBLEMS = 3;
/**
 * Applies to the summary alone, as the prefix is added after the cut.
 */
const VERSION_NOTE_CHARS = 40;

/** Publishes the code of a card, as a new widget or as the next version of one. */
export async function executeWidgetAction(card: PendingAction, task: ActionTask): Promise<Executed> {
  const { widgets } = requireBridge();
  const { report } = useWidgetProgressStore.getState();
  const action = await consumeAction(card);
  const { args } = action;
  const isUpdate = card.name === 'update_widget';
  // Null means a new widget from here on, both for findInstances and for the draft request.
  const widgetId = isUpdate ? readText(args.id) : null;
  const { instanceId, instanceCount } = await findInstances(widgetId, args);
  const code = readText(args.code);
  if (!code) throw new Error('这张卡片来自旧版组件生成，已不再支持，请在对话里让 AI 重新写一次');

  report(card.actionId, { stage: 'saving', round: 0 });
  const request = { draftId: readText(args.draft_id) || null, code, widgetId, instanceId };
  const draft = requireData(await widgets.ensureDraft(request), '组件草稿无法创建');
  // A reused draft skips the preview and goes straight to the commit.
  if (!draft.reused) {
    report(card.actionId, { stage: 'testing', round: 0 });
    await expectSoundDraft(draft, task);
  }

  // Needed even after the preview check, since a reused draft had no other point at which a stop
  // is noticed. From here on the save can't be stopped.
  task.beginCommit();
  const versionNote = isUpdate
    ? `AI 修改：${startOfText(readText(args.summary), VERSION_NOTE_CHARS)}`
    : 'AI 生成';
  const instanceName = readText(args.instance_name) || undefined;
  const saved = requireData(
    await widgets.saveDraft(draft.draftId, { instanceName, versionNote }),
    '保存失败',
  );

  const widgetName = saved.widget.name || readText(args.widget_name) || '组件';
  // Told only when several instances are affected: a count of 2 adds "，2 个实例都已生效", a count of 1
  // adds nothing.
  const reach = instanceCount > 1 ? `，${instanceCount} 个实例都已生效` : '';
  return {
    action,
    message: isUpdate ? `已修改组件「${widgetName}」${reach}` : `已生成组件「${widgetName}」，已固定到侧边栏`,
    resultData: {
      mode: isUpdate ? 'update' : 'create',
      widgetId: saved.widget.id,
      widgetName,
      instanceCount,
      fixedRounds: 0,
      remainingProblems: [],
      ...('instance' in saved
        ? { instanceId: saved.instance.id }
        : { instanceId, version: saved.version, previousVersion: saved.previousVersion }),
    },
  };
}

/** A new widget has no id and no instances. */
async function findInstances(widgetId: string | null, args: ToolArguments) {
  const named = readText(args.instance_id) || undefined;
  if (widgetId === null) return { instanceId: named, instanceCount: 0 };
  const instances = requireData(await requireBridge().widgets.instances(widgetId), '组件不存在');
  // An id that is missing or not in the list falls back to the first instance. With instances i
  // and j and no instance_id, i is chosen; an empty list gives undefined and a count of 0.
  const chosen = instances.find(({ id }) => id === named) ?? instances[0];
  return { instanceId: chosen?.id, instanceCount: instances.length };
}

async function expectSoundDraft({ draftId, sizes }: DraftAnswer, task: ActionTask): Promise<void> {
  const problems = await checkWidgetPreview(draftId, sizes, task.signal);
  // Comes before the problems are looked at, so a stop is told as a stop and not as a failed
  // preview.
  task.throwIfCancelled();
  if (problems.length === 0) return;
  // Awaited but allowed to fail: the error worth showing is the preview's, not the one from
  // discarding.
  await requireBridge()
    .widgets.discardDraft(draftId)
    .catch((error) => console.warn('丢弃组件草稿失败:', error));
  const named = problems.slice(0, NAMED_PROBLEMS).map(({ message }) => message);
  throw new Error(`预览检查未通过，原组件未修改：${named.join('；')}`);
}
