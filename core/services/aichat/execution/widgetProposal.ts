/*
 * Turns a model's call to create or change a widget into a confirmation card, after a trial of the
 * code. The arguments become full source code, the code becomes a draft, and the draft is checked
 * at the sizes that its manifest lists. Problems discard the draft and go back to the model as a
 * refusal; otherwise the card is stored with the whole code. The draft has to exist before the
 * check, since the check is asked for by draft id.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type { ActionSnapshot } from '../../../../common/types/ai/actionExecution';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import type { WidgetManifest, WidgetProblem } from '../../../../common/types/widgets/widget';
import { itemsOf, textOf } from '../../../utils/givenValues';
import type { WidgetService } from '../../widgets/WidgetService';
import type { Engine, WidgetCheckRequest } from '../engine';
import { refusal, withShortHint } from './answers';
import type { PendingActionStore } from './PendingActionStore';

/**
 * Bounds what a refusal carries back to the model: at most 8 problems, with at most 3 stack lines
 * each.
 */
const SHOWN = { problems: 8, stackLines: 3 } as const;

/**
 * Just the part of the widget service that a proposal uses, which lets a plain object take its
 * place.
 */
export interface Widgets extends Pick<WidgetService, 'applyPatches' | 'createDraft' | 'discardDraft'> {
  parseManifest(code: string): { readonly manifest: Pick<WidgetManifest, 'name' | 'sizes' | 'permissions'> };
  readonly dao: { listInstances(widgetId: string): readonly { readonly id: string }[] };
  getWidget(...args: Parameters<WidgetService['getWidget']>): StoredWidget | Promise<StoredWidget>;
}

type StoredWidget = { readonly id: string; readonly code: string };
type Checking = Pick<Engine, 'hooks' | 'logger'>;

interface WidgetSource {
  readonly code: string;
  readonly widgetId?: string;
  /** The instance whose data the trial runs on, in a copy. */
  readonly cloneDataFrom?: string;
}

/** The code runs in the sandbox, at each of its sizes, before there is a card. Throws with a text for the model. */
export async function proposeWidget(
  { name, args, context }: ActionSnapshot,
  widgets: Widgets,
  engine: Checking,
  store: PendingActionStore,
): Promise<object> {
  const source = name === 'update_widget' ? await readUpdate(args, widgets) : { code: givenCode(args) };
  // Comes before the manifest is read, so code that cannot become a draft fails here, with the
  // wording for the model.
  const draftId = await createDraft(source, widgets);
  const { name: widgetName, sizes, permissions } = widgets.parseManifest(source.code).manifest;
  const problems = await checkWidget({ draftId, sizes }, engine);

  // A page trusts the draft that a card names. Without one it makes its own from the code, and checks that.
  const hasPassed = problems?.length === 0;
  // Covers two cases: problems were found, or the check gave null, where problems?.length is
  // undefined and not 0. In both, no card will name this draft.
  if (!hasPassed) await widgets.discardDraft(draftId);
  if (problems?.length) return refusal(`组件预跑没有通过，请修复后重新调用：\n${listProblems(problems)}`);

  // The edits are already worked into the code, and a draft_id from the model says nothing about
  // this trial. What else the model gave, such as id and instance_id, stays on the card.
  const { edits: _applied, draft_id: _untried, ...others } = args;
  // Order matters: the keys after the spread replace what the model wrote under the same names, so
  // code, name and permissions on the card come from the source that was read here.
  const cardArgs = {
    ...others,
    code: source.code,
    ...(hasPassed && { draft_id: draftId }),
    widget_name: widgetName,
    permissions,
  };
  return {
    ...withShortHint(await store.create(name, cardArgs, context)),
    checked: hasPassed
      ? `已在沙箱里按 ${sizes.join(' / ') || 'full'} 尺寸预跑，没有发现问题`
      : '预跑检查暂不可用，确认时会再检查一次',
    resubmit_note: '再次调用本工具提交修正版（新组件要用同一名称）会替换这张确认卡。',
  };
}

async function readUpdate(args: ToolArguments, widgets: Widgets): Promise<WidgetSource> {
  if (!args.id) throw new Error('缺少要修改的组件 id');
  const widget = await widgets.getWidget(textOf(args.id), { withCode: true });
  const patches = itemsOf(args.edits).map(({ search, replace }) => ({
    search: textOf(search),
    replace: textOf(replace),
  }));
  // An empty code string counts as not given. Without this check, an update with neither code nor
  // edits would propose the stored code unchanged.
  if (!givenCode(args) && patches.length === 0) {
    throw new Error('请提供 code（完整 HTML）或 edits（[{search, replace}]）');
  }
  // With instances "first" and "second", an instance_id of "second" picks that one, and an unknown
  // or absent id picks "first". A widget without instances leaves cloneDataFrom undefined.
  const instances = widgets.dao.listInstances(widget.id);
  return {
    code: givenCode(args) || widgets.applyPatches(widget.code, patches),
    widgetId: widget.id,
    cloneDataFrom: (instances.find(({ id }) => id === args.instance_id) ?? instances[0])?.id,
  };
}

/**
 * Anything but a string becomes the empty string, which readUpdate treats as absent.
 */
function givenCode({ code }: ToolArguments): string {
  return typeof code === 'string' ? code : '';
}

/**
 * Puts the reason into a sentence that the model can act on, and keeps the original error as the
 * cause.
 */
async function createDraft({ code, ...options }: WidgetSource, widgets: Widgets): Promise<string> {
  try {
    return await widgets.createDraft(code, options);
  } catch (cause) {
    throw new Error(`组件代码没有通过检查：${errorMessage(cause)}`, { cause });
  }
}

/**
 * Null means that nobody could judge the draft: no checker is set, it answered nothing, or it
 * threw. That is kept apart from an empty list, which is a pass, so a broken checker does not
 * block the card.
 */
async function checkWidget(
  request: WidgetCheckRequest,
  { hooks, logger }: Checking,
): Promise<readonly WidgetProblem[] | null> {
  try {
    return (await hooks.checkWidget?.(request)) ?? null;
  } catch (error) {
    logger.warn('AI', 'widget check unavailable', errorMessage(error));
    return null;
  }
}

/**
 * A problem "x" with the stack "a\nb\nc\nd" becomes "1. x", "a", "b", "c", each on its own line.
 * The second argument of split drops the rest of the stack.
 */
function listProblems(problems: readonly WidgetProblem[]): string {
  return problems
    .slice(0, SHOWN.problems)
    .flatMap(({ message, stack }, index) => [
      `${index + 1}. ${message}`,
      ...(stack ? stack.split('\n', SHOWN.stackLines) : []),
    ])
    .join('\n');
}
