/*
 * Takes one message of the user through a whole turn: it reads the configuration, adds memories to
 * the context, builds the request, lets the chat loop run and shapes the outcome. `run` leads to
 * `complete`, and to `fail` when anything throws. The callbacks made in `prepare` gather streamed
 * text and unfinished messages in fields, from which `fail` returns what had arrived before the
 * break. These fields are never reset, so an instance serves one turn. The caches and known notes
 * are handed in and can outlive it.
 */
import { errorMessage } from '../../../../common/errorMessage';
import type { AiConfig, ChatMessage } from '../../../../common/types/ai/ai';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import type { ContextPackage } from '../../../../common/types/ai/contextPackage';
import { referencesFromMessages } from '../../conversations/aiReferences';
import { isAbortError, isRefusedForGood, normalizeModelError } from '../../llm/errors';
import { imagesOf, toAgentMessages } from '../../llm/messages';
import { buildModel, buildRequestOptions } from '../../llm/model';
import type { AgentMessage, ModelDescription } from '../../llm/types';
import { MEMORY_TOOLS } from '../actions/memoryReview';
import { CORRECTION_PREFIX } from '../agent/notices';
import { runChat } from '../agent/runChat';
import type { ChatRequest, ChatResult } from '../agent/types';
import { MAX_CONTEXT_TOKENS } from '../constants';
import type { Engine } from '../engine';
import type { KnownNotes } from '../execution/KnownNotes';
import type { ToolExecution } from '../execution/ToolExecution';
import { generatePlainText } from '../jobs/plainText';
import { buildContextSection } from '../prompt/contextSection';
import { enrichContextPackageWithMemories } from '../prompt/memoryContext';
import { getSystemPrompt } from '../prompt/systemPrompt';
import { compactTranscript } from '../sessions/compactTranscript';
import { outputLimit, readUsableConfig } from '../usableConfig';
import type { CompactionCache } from '../utils/compactHistory';
import { claimsCard } from './claimsCard';
import { createToolGate, openSkills } from './skills';
import type { BrokenTurn, CompletedTurn, RunOptions, Turn, TurnResult } from './types';

const TAG = 'AIChatService';
const IMAGE_TOOL = 'read_note_image';
const PHANTOM_CONFIRMATION_NUDGE = `${CORRECTION_PREFIX}你刚才的回复声称已准备好确认卡，但本轮没有调用任何写入工具，用户看不到确认卡。用户确实要求写入时，现在按需 read_skill 加载对应能力并调用写入工具生成确认卡，不要先输出说明文字；没有要求时不要生成。`;
const SUMMARY = { temperature: 0.2, bypassTokenLimit: true, timeoutMs: 25_000 } as const;

/** From one message of the user to the reply. */
export class ChatTurn {
  private readonly options: RunOptions;
  private readonly transcript: readonly AgentMessage[];
  private readonly question: ChatMessage;
  private fullContent = '';
  /**
   * Stays undefined until the loop reports a break.
   */
  private unfinished: readonly AgentMessage[] | undefined;
  private memoryToolUsed = false;

  constructor(
    private readonly turn: Turn,
    private readonly engine: Engine,
    private readonly tools: ToolExecution,
    private readonly summaries: CompactionCache,
    private readonly oldestSent: Map<string, number>,
    private readonly knownNotes: KnownNotes,
  ) {
    this.options = turn.options ?? {};
    this.transcript = turn.transcript ?? [];
    this.question = { role: 'user', content: turn.userContent };
  }

  /** Never throws: a failure is an answer too, which the conversation records. */
  async run(): Promise<TurnResult> {
    try {
      // The `await` is needed: without it a rejection would pass by this `catch`.
      return await this.complete();
    } catch (error) {
      return this.fail(error);
    }
  }

  private async complete(): Promise<CompletedTurn> {
    const { aiService, optional } = this.engine;
    // These checks come first, so a turn that they stop looks up no memories and sends no request.
    const config = await readUsableConfig(aiService);
    aiService._checkRateLimit();

    const { memoryQuery: query, scene } = this.options;
    const sent = this.options.contextPackage;
    const contextPackage = await enrichContextPackageWithMemories(sent, optional.mem0Service, {
      query,
      scene,
    });
    const request = await this.prepare(config, contextPackage);
    const reply = await runChat(request);
    // Read from the request that was built, not from the configuration, so the result and the log
    // tell the limit that applied. Undefined means none.
    const { maxTokens } = request.requestOptions;
    this.log(reply, maxTokens);

    // The two flags serve only the log and are kept out of the result. The reply's own `content`
    // is used only when no text was streamed.
    const { content, pendingConfirmation: _card, retriedPhantomClaim: _retried, ...ending } = reply;
    return {
      ...ending,
      success: true,
      fullContent: this.fullContent || content,
      outputLimitApplied: maxTokens !== undefined,
      memoryToolUsed: this.memoryToolUsed,
      contextPackage,
    };
  }

  /**
   * Two packages are at work here: `recalled`, with the memories, goes into the system prompt,
   * while the tools get the one from the options.
   */
  private async prepare(config: AiConfig, recalled: ContextPackage): Promise<ChatRequest> {
    const { aiService, optional } = this.engine;
    const { temperature, abortSignal, requireConfirmation, contextPackage } = this.options;
    const refused = this.options.disabledTools ?? [];
    // Works both ways. With vision off, the image tool joins the disabled ones; with that tool
    // refused, the model is built without vision, even if the configuration allows it.
    const vision = config.visionEnabled && !refused.includes(IMAGE_TOOL);
    const disabledTools = vision ? refused : [...refused, IMAGE_TOOL];
    // The loop and the tool gate must share this one object, so that both go by the same open
    // skills.
    const skills = openSkills(this.transcript, disabledTools, config, optional);
    const referenceImages = referencesFromMessages([this.question]);
    const actionContext = { ...this.options.actionContext, referenceImages };

    const model = buildModel(config, aiService, { vision });
    const rules = await getSystemPrompt({ mem0Service: optional.mem0Service, imageReadingEnabled: vision });
    const systemPrompt = rules + buildContextSection(recalled);
    // Recorded before any tool can run, so that a rewrite in this turn is measured against the
    // text the prompt shows.
    this.noteWhatIsShown(recalled.currentNote);
    // `fitHistory` puts the question last, and the split into `history` and `prompt` below relies
    // on it.
    const messages = await this.fitHistory(systemPrompt, model);
    // Where the sent history begins is remembered for each pair of conversation and model, so
    // after a change of model no earlier value applies.
    const conversationAndModel = [this.options.conversationId, model.baseUrl, model.id].join(' ');
    return {
      model,
      systemPrompt,
      history: messages.slice(0, -1),
      prompt: messages.at(-1),
      oldestSent: this.oldestSent.get(conversationAndModel),
      onOmitOldest: (oldestSent) => this.oldestSent.set(conversationAndModel, oldestSent),
      requestOptions: buildRequestOptions(config, {
        temperature,
        maxTokens: outputLimit(config, this.options),
      }),
      toolSession: skills,
      executeTool: createToolGate(skills, this.tools, {
        requireConfirmation,
        disabledTools,
        actionContext,
        contextPackage,
        knownNotes: this.knownNotes,
        transcript: this.transcript,
      }),
      disableTools: this.options.disableTools === true,
      abortSignal,
      onBreak: (newMessages) => {
        this.unfinished = newMessages;
      },
      onChunk: (chunk) => this.report(chunk),
      onToolResult: this.turn.onToolResult,
      // A text makes the loop ask again, null accepts the reply. Confirmation counts as on unless
      // it is explicitly false.
      phantomNudge: (text) =>
        requireConfirmation !== false && claimsCard(text, { whileOneWaits: this.options.hasWaitingCard })
          ? PHANTOM_CONFIRMATION_NUDGE
          : null,
    };
  }

  /** Of a whiteboard the model gets a description, which is no text to compare. */
  private noteWhatIsShown(note: ContextPackage['currentNote']): void {
    // Without a note the first test passes, as undefined is no 'whiteboard', and the second one
    // stops it.
    if (note?.note_type !== 'whiteboard' && typeof note?.content === 'string') this.knownNotes.read(note);
  }

  private fitHistory(systemPrompt: string, model: ModelDescription): Promise<AgentMessage[]> {
    const { abortSignal, conversationId } = this.options;
    // The summary goes back to the compaction and is not reported as content, so it stays out of
    // `fullContent`. It shares the turn's abort signal, so cancelling ends it too, and has 25
    // seconds of its own.
    const summarize = async (messages: ChatMessage[]) => {
      // It can take a while, and this is the activity that the pages know as summing up.
      this.report({ type: 'tool_call_prepare', name: 'summarize_current_note_section' });
      return (await generatePlainText(this.engine.aiService, messages, { ...SUMMARY, abortSignal })).content;
    };
    const messages = [...this.transcript, ...toAgentMessages([this.question], model)];
    // Later turns with the same key can reuse a summary. A missing or empty conversation id falls
    // back to 'default'.
    const compaction = { summarize, cache: this.summaries, cacheKey: conversationId || 'default' };
    return compactTranscript(systemPrompt, messages, MAX_CONTEXT_TOKENS, compaction, model);
  }

  /**
   * Fields are updated before the chunk is passed on, and also when nobody listens: '你' and then
   * '好' leave '你好' in `fullContent`. A memory tool counts from its start, whether or not it
   * succeeds.
   */
  private report(chunk: ChatChunk): void {
    if (chunk.type === 'content') this.fullContent += chunk.content;
    if (chunk.type === 'tool_start' && MEMORY_TOOLS.has(chunk.name)) this.memoryToolUsed = true;
    this.turn.onChunk?.(chunk);
  }

  private log(reply: ChatResult, maxTokens: number | undefined): void {
    const { logger } = this.engine;
    const { requestId, conversationId } = this.options;
    if (reply.retriedPhantomClaim) {
      logger.warn(TAG, 'Phantom confirmation claim, retried', { requestId, conversationId });
    }
    logger.info(TAG, 'Stream chat result', {
      requestId,
      conversationId,
      path: reply.newMessages.some(({ role }) => role === 'toolResult') ? 'toolLoop' : 'direct',
      finishReason: reply.finishReason,
      maxTokens: maxTokens ?? null,
      contentLength: reply.content.length,
      cardCreated: reply.pendingConfirmation,
    });
  }

  private fail(cause: unknown): BrokenTurn {
    const { fullContent, unfinished: newMessages } = this;
    // Comes before logging and the error chunk, so a cancelled turn causes neither. The signal is
    // checked as well because an abort can surface as some other error.
    if (isAbortError(cause) || this.options.abortSignal?.aborted) {
      return { success: false, cancelled: true, error: '已取消生成', fullContent, newMessages };
    }
    const { requestId, conversationId } = this.options;
    const error = normalizeModelError(cause);
    // A plain error is a refusal or a failed request, and its message says it all. Others may be the program's fault.
    const detail = (cause instanceof Error && cause.name !== 'Error' && cause.stack) || errorMessage(cause);
    this.engine.logger.error(TAG, 'Stream chat failed', { requestId, conversationId, detail, error });
    // The page gets the normalized text, the same as in the result; `detail` goes to the log
    // alone.
    this.turn.onChunk?.({ type: 'error', content: error });
    // What follows the last answer: for user, assistant, user the index is 1 and the slice starts
    // at 2. With no answer at all the index is -1, and the whole transcript counts.
    const unanswered = this.transcript.slice(
      this.transcript.findLastIndex(({ role }) => role === 'assistant') + 1,
    );
    const hasPictures =
      referencesFromMessages([this.question]).length > 0 ||
      unanswered.some((message) => imagesOf(message).length > 0);
    // Either an object or false, and spreading false adds nothing, so the key is absent unless the
    // refusal is final.
    const refusal = isRefusedForGood(cause, hasPictures) && ({ isRefusedForGood: true } as const);
    return { success: false, error, ...refusal, fullContent, newMessages };
  }
}
