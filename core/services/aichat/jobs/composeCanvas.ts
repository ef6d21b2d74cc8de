/*
 * Lets the model draw one canvas, in a chat of its own with a single tool and no history. Each
 * submission is checked and the verdict goes back as the tool result, so the model can correct
 * itself within the same run. A Submissions object keeps the state across these calls, and the
 * result is taken from it when the run is over; the model's closing words are not used.
 */
import { isRecord } from '../../../../common/isRecord';
import type { CanvasDesign } from '../../../../common/types/ai/ai';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { userMessage } from '../../llm/messages';
import { buildModel, buildRequestOptions } from '../../llm/model';
import type { ToolDefinition } from '../../llm/types';
import { runChat } from '../agent/runChat';
import type { Engine } from '../engine';
import { refusal } from '../execution/answers';
import { CANVAS_FAILED, checkCanvas } from '../execution/canvasProposal';
import { readPrimitivesManual } from '../skills/skillTexts';
import { withoutBlanks } from '../tools/withoutBlanks';
import { AI_IS_OFF, readUsableConfig } from '../usableConfig';
import { chineseDateTime } from '../utils/chineseTime';
import { safeJsonParse } from '../utils/safeJsonParse';

/**
 * No parameter is marked as required, because the model gives either canvas or mermaid.
 */
const SUBMIT_CANVAS: ToolDefinition = {
  type: 'function',
  function: {
    name: 'submit_canvas',
    description: '提交画布内容（canvas 与 mermaid 二选一）。会先实际渲染检查。',
    parameters: {
      type: 'object',
      properties: {
        title: { type: 'string', description: '画布标题' },
        canvas: { type: 'object', description: '原语树：{"title"?,"layout"?,"children":[…],"connectors"?}' },
        mermaid: { type: 'string', description: 'Mermaid 源码' },
      },
    },
  },
};

const INSTRUCTIONS = [
  '你是 Zezar 的画布设计师。根据用户给的内容，直接写出画布：结构化内容用 canvas（原语树），时序图、类图、状态图、ER 图用 mermaid。写好后调用 submit_canvas 提交。',
  '提交时会实际渲染一次：报错会原样返回，照着改了重新提交；通过后，如果附了效果图，看过没有问题就直接回复「完成」结束，有问题再提交完整的修正版。不要输出解释。',
];
const PREVIEW_NOTE = '附图是实际渲染效果。没有问题就回复「完成」；有问题再提交完整的修正版。';

export interface CanvasOrder {
  readonly request?: string;
  readonly abortSignal?: AbortSignal;
}

/** One canvas for a text, outside of any conversation: the last that the model submitted and a page could draw. */
export async function composeCanvas(
  { request, abortSignal }: CanvasOrder,
  engine: Engine,
): Promise<CanvasDesign> {
  const { aiService } = engine;
  // Comes before the rate limit, so a configuration that cannot be used ends the job without that
  // check.
  const config = await readUsableConfig(aiService, AI_IS_OFF);
  aiService._checkRateLimit();

  // Lives for one run. Whether the model can see images decides both if a preview is asked for and
  // how the model is built below.
  const submissions = new Submissions(engine, config.visionEnabled);
  // Used twice: to tell the tool session what may run, and again in executeTool, where another
  // name gets a refusal that the model can read instead of an exception.
  const canExecute = (name: string) => name === SUBMIT_CANVAS.function.name;
  const now = `当前时间：${chineseDateTime(Date.now())}`;
  await runChat({
    model: buildModel(config, aiService, { vision: config.visionEnabled }),
    requestOptions: buildRequestOptions(config),
    systemPrompt: [...INSTRUCTIONS, now, '', readPrimitivesManual()].join('\n'),
    history: [],
    prompt: userMessage(request ?? ''),
    toolSession: { getTools: () => [SUBMIT_CANVAS], canExecute },
    executeTool: async (name, args) =>
      JSON.stringify(canExecute(name) ? await submissions.judge(args) : refusal(`未知工具: ${name}`)),
    abortSignal,
  });
  // Throws if no submission was accepted, even if the chat itself ended normally.
  return submissions.lastAccepted();
}

/**
 * Judges one submission after another and remembers the latest good one and the latest error
 * separately, so a failed attempt to improve a canvas does not lose the one before.
 */
class Submissions {
  private accepted?: CanvasDesign;
  private lastError?: string;

  constructor(
    private readonly engine: Engine,
    private readonly wantImage: boolean,
  ) {}

  /** Answers what the model is told. */
  async judge(given: ToolArguments): Promise<object> {
    // Check and stored design both use these cleaned arguments, so what is kept is what was
    // checked.
    const args = withoutBlanks(given);
    const check = await checkCanvas(
      { name: 'create_whiteboard', args, wantImage: this.wantImage },
      this.engine,
    );
    // Only an explicit false refuses. Where there is no check result, the design is accepted and
    // "rendered" is null.
    if (check?.ok === false) {
      this.lastError = check.error;
      return refusal(`${CANVAS_FAILED}${check.error}。请修正后重新提交。`);
    }
    this.accepted = readDesign(args);
    return {
      success: true,
      delivered: true,
      rendered: check?.summary ?? null,
      ...(check?.image && { preview_image: check.image, preview_note: PREVIEW_NOTE }),
    };
  }

  lastAccepted(): CanvasDesign {
    // An accepted design wins over any error, also a later one. Without one, the message tells
    // apart a model whose submissions failed from one that submitted nothing.
    if (this.accepted) return this.accepted;
    throw new Error(this.lastError === undefined ? 'AI 没有提交画布内容' : CANVAS_FAILED + this.lastError);
  }
}

/**
 * Takes over only fields of the expected type; others are left out instead of being set to
 * undefined. A canvas text that does not parse to an object is left out too.
 */
function readDesign({ title, canvas, mermaid }: ToolArguments): CanvasDesign {
  // Some models write the tree as JSON text.
  const tree = typeof canvas === 'string' ? safeJsonParse(canvas) : canvas;
  return {
    ...(typeof title === 'string' && { title }),
    ...(isRecord(tree) && { canvas: tree }),
    ...(typeof mermaid === 'string' && { mermaid }),
  };
}
