/*
 * Wires the assistant together and offers it to the rest of the program as one object. The
 * constructor builds one engine and one store of pending actions; tool execution puts its actions
 * into that store, and the confirming side takes them from it. Most methods hand their work on to
 * these parts or to a job function with the same engine. What has to outlast a single turn, such
 * as summaries and known notes, lives in maps here and is passed into each new turn.
 */
import type { ActionOverrides, ActionSnapshot } from '../../../common/types/ai/actionExecution';
import type { AnnotationRequest, ChatMessage } from '../../../common/types/ai/ai';
import type { ToolArguments } from '../../../common/types/ai/conversation';
import type { NoteDAO } from '../../dao/NoteDAO';
import type { TodoDAO } from '../../dao/TodoDAO';
import type { AIService } from '../aiService/AIService';
import { getInstance as getLogger, type Logger } from '../LoggerService';
import { toAgentMessages } from '../llm/messages';
import type { ToolRuntime } from './agent/types';
import { currentModel } from './currentModel';
import type { Engine, Hooks, OptionalServices } from './engine';
import { ConfirmedActions } from './execution/ConfirmedActions';
import { KnownNotes } from './execution/KnownNotes';
import { PendingActionStore } from './execution/PendingActionStore';
import { type ExecutionOptions, ToolExecution } from './execution/ToolExecution';
import { autoAnnotate } from './jobs/autoAnnotate';
import { type CanvasOrder, composeCanvas } from './jobs/composeCanvas';
import { generatePlainText, type PlainTextOptions } from './jobs/plainText';
import { type FinishedTurn, MemoryExtractor } from './memoryExtraction/memoryExtractor';
import { getSystemPrompt } from './prompt/systemPrompt';
import { ChatTurn } from './turn/ChatTurn';
import type { RunOptions, Turn, TurnResult } from './turn/types';
import type { CompactionCache } from './utils/compactHistory';

/** The assistant at work: turns with tools, the cards that they leave, and single jobs for the pages. */
export class AIChatService {
  /**
   * One object for all parts. Its hooks are filled in later by the setters, so it must be passed
   * on by reference and not copied.
   */
  private readonly engine: Engine;
  private readonly tools: ToolExecution;
  private readonly confirmed: ConfirmedActions;
  private readonly memoryExtractor: MemoryExtractor;
  /**
   * Handed to each turn as the same map, so that what one turn stores is there for the next.
   */
  private readonly summaries: CompactionCache = new Map();
  /** By conversation and model, where the model could not take in all of it. */
  private readonly oldestSent = new Map<string, number>();
  /** By conversation. */
  private readonly knownNotes = new Map<string, KnownNotes>();

  constructor(
    aiService: AIService,
    noteDAO: NoteDAO,
    todoDAO: TodoDAO,
    optional: OptionalServices = {},
    logger: Logger = getLogger(),
  ) {
    // Reads the property at each call, so a memory service that is put into the optional services
    // after construction is still found.
    const getMemoryService = () => optional.mem0Service;
    // Both ToolExecution and ConfirmedActions must get this one store. With two, an action that a
    // tool left pending could not be found when the user confirms it.
    const store = new PendingActionStore(getMemoryService);
    this.engine = { aiService, noteDAO, todoDAO, optional, hooks: {}, logger };
    this.tools = new ToolExecution(this.engine, store);
    this.confirmed = new ConfirmedActions(store, this.tools);
    this.memoryExtractor = new MemoryExtractor({
      getMemoryService,
      // The arrow function looks the method up when it is called, so replacing _generatePlainText
      // on the instance also affects memory extraction.
      generate: (messages, options) => this._generatePlainText(messages, options),
      logger,
    });
  }

  /** Never throws. */
  runTurn(turn: Turn): Promise<TurnResult> {
    // Turns of one conversation share one KnownNotes object. Without a conversation id the turn
    // gets a fresh one that is not stored, so unrelated callers do not share what they know.
    const { conversationId } = turn.options ?? {};
    const knownNotes = (conversationId && this.knownNotes.get(conversationId)) || new KnownNotes();
    if (conversationId) this.knownNotes.set(conversationId, knownNotes);
    const { engine, tools, summaries, oldestSent } = this;
    return new ChatTurn(turn, engine, tools, summaries, oldestSent, knownNotes).run();
  }

  /** A turn for callers who hold a plain history that ends with the user's message. */
  chatStream(messages: readonly ChatMessage[], onChunk?: Turn['onChunk'], options?: RunOptions) {
    // The last message is split off as the new user content only if its role is "user". Otherwise,
    // also for an empty list, the whole list is history and the user content is an empty string.
    const last = messages.at(-1);
    const [before, userContent] =
      last?.role === 'user' ? [messages.slice(0, -1), last.content] : [messages, ''];
    // The plain history is converted for the model that is configured now, and then takes the same
    // path as any other turn.
    const transcript = toAgentMessages(before, currentModel(this.engine.aiService));
    return this.runTurn({ transcript, userContent, onChunk, options });
  }

  /** One answer in the assistant's voice, without tools. */
  async chat(messages: readonly ChatMessage[], options?: Parameters<AIService['chat']>[1]) {
    const { aiService, optional } = this.engine;
    // The system prompt is built anew for each call and put before the given messages. It is told
    // that images cannot be read here.
    const content = await getSystemPrompt({ mem0Service: optional.mem0Service, imageReadingEnabled: false });
    return aiService.chat([{ role: 'system', content }, ...messages], options);
  }

  /**
   * Both the memory extractor and outside callers come through here. Errors of the job are passed
   * on to the caller.
   */
  _generatePlainText(messages: readonly ChatMessage[], options?: PlainTextOptions) {
    return generatePlainText(this.engine.aiService, messages, options);
  }

  processTurnMemories(turn: FinishedTurn) {
    return this.memoryExtractor.processTurn(turn);
  }

  composeCanvas(order: CanvasOrder = {}) {
    return composeCanvas(order, this.engine);
  }

  autoAnnotate(note: AnnotationRequest = {}) {
    return autoAnnotate(note, this.engine);
  }

  /**
   * Runs a tool by name, outside of a turn, through the same ToolExecution that turns use, so an
   * action that it leaves pending can be confirmed here as well.
   */
  _executeTool(name: string, args: ToolArguments, options?: ExecutionOptions): Promise<string> {
    return this.tools.execute(name, args, options);
  }

  /**
   * Finds the action by its id in the shared store. The fallback is a snapshot that the caller
   * holds, and the overrides are changes to its arguments; both are optional.
   */
  executePendingAction(
    actionId: string,
    overrides?: ActionOverrides | null,
    fallback?: ActionSnapshot | null,
    runtime?: ToolRuntime,
  ) {
    return this.confirmed.execute(actionId, overrides, fallback, runtime);
  }

  consumePendingAction(actionId: string, fallback?: ActionSnapshot | null) {
    return this.confirmed.consume(actionId, fallback);
  }

  /**
   * This and the setters below write into the hooks of the shared engine. Parts that read a hook
   * when they need it see the new function at once, without being built again; setting another one
   * replaces the first.
   */
  setCanvasChecker(checker: Hooks['checkCanvas']): void {
    this.engine.hooks.checkCanvas = checker;
  }

  setWidgetChecker(checker: Hooks['checkWidget']): void {
    this.engine.hooks.checkWidget = checker;
  }

  setCurrentNoteGetter(getter: Hooks['getCurrentNote']): void {
    this.engine.hooks.getCurrentNote = getter;
  }

  setNotesChangedListener(listener: Hooks['onNotesChanged']): void {
    this.engine.hooks.onNotesChanged = listener;
  }

  setTodosChangedListener(listener: Hooks['onTodosChanged']): void {
    this.engine.hooks.onTodosChanged = listener;
  }

  setAutomationScheduler(scheduler: Hooks['automationScheduler']): void {
    this.engine.hooks.automationScheduler = scheduler;
  }
}
