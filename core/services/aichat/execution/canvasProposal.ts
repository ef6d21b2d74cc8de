import { errorMessage } from '../../../../common/errorMessage';
import type { ActionSnapshot } from '../../../../common/types/ai/actionExecution';
import type { CanvasCheckRequest, CanvasCheckResult, Engine } from '../engine';
import { refusal, withShortHint } from './answers';
import type { PendingActionStore } from './PendingActionStore';

export const CANVAS_FAILED = '画布没有通过渲染检查：';

const RESUBMIT_NOTE =
  '再次调用本工具提交修正版（新画布要用同一标题）会替换这张确认卡，不是在它上面叠加：修正版要包含这次的全部内容和修改。';
const PREVIEW_NOTE =
  '附图是这张画布的实际渲染效果。有排版、配色或信息问题时再提交修正版；没有问题就直接收尾。';

/** The canvas is drawn on trial first: one that fails costs the model a call, not the user a confirmation. */
export async function proposeCanvas(
  { name, args, context }: ActionSnapshot,
  engine: Engine,
  store: PendingActionStore,
): Promise<object> {
  const wantImage = engine.aiService.readConfig().visionEnabled;
  const check = await checkCanvas({ name, args, actionContext: context, wantImage }, engine);
  if (check?.ok === false) return refusal(`${CANVAS_FAILED}${check.error}。请修正后重新调用。`);

  const proposal = await store.create(name, args, context);
  if (!check) return proposal;
  return {
    ...withShortHint(proposal),
    rendered: check.summary,
    resubmit_note: RESUBMIT_NOTE,
    ...(check.warnings.length > 0 && { warnings: check.warnings }),
    ...(check.image && { preview_image: check.image, preview_note: PREVIEW_NOTE }),
  };
}

/** Null when no page could try it, which says nothing against the canvas. */
export async function checkCanvas(
  request: CanvasCheckRequest,
  { hooks, logger }: Engine,
): Promise<CanvasCheckResult | null> {
  try {
    return (await hooks.checkCanvas?.(request)) ?? null;
  } catch (error) {
    logger.warn('AI', 'canvas check unavailable', errorMessage(error));
    return null;
  }
}
