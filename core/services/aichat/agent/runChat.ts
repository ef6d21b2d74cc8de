/*
 * Keeps the messages of a turn in one list that starts as a copy of the history: the prompt, each
 * model reply and each tool result are appended to it, and the next request is built from it.
 * AgentRunState is told of each call and decides which tools stay on offer and when to wrap up.
 * Streamed text takes a second path, through report and say, into the caller's chunks and the
 * final content. A finished answer may be followed by one corrective notice and a second pass. If
 * anything throws, the caller first receives the turn's messages so far, then the error.
 */
import type { TokenUsage } from '../../../../common/types/ai/ai';
import type { ChatChunk } from '../../../../common/types/ai/chatChunk';
import { abortError } from '../../llm/errors';
import { assistantMessage, assistantText, toolCallsOf, userMessage } from '../../llm/messages';
import type {
  AgentAssistantMessage,
  AgentMessage,
  ReplyEvent,
  ToolCallBlock,
  ToolDefinition,
  ToolResultMessage,
} from '../../llm/types';
import { addUsage } from '../../llm/usage';
import { AgentRunState } from './AgentRunState';
import { fitContext, isContextFull } from './fitContext';
import { ModelRequests } from './ModelRequests';
import { BUDGET_STOP_PROMPT } from './notices';
import { runToolCall, toolFailure } from './runToolCall';
import { type ToolOutput, toToolOutput } from './toolOutput';
import type { ChatRequest, ChatResult } from './types';

const TOOLS_STOPPED = toolFailure('本轮已停止调用工具，请直接用文字回答。');
const BROKEN_OFF = toolFailure('本轮中断，本次调用没有执行。');

/** One turn: the model and its tools take turns until there is an answer. Throws when a request fails or is stopped. */
export async function runChat(request: ChatRequest): Promise<ChatResult> {
  // Checked before the loop exists, so a missing prompt throws without onBreak being called.
  if (request.prompt?.role !== 'user') throw new Error('对话缺少用户消息');
  const loop = new AgentLoop(request);
  try {
    return await loop.run(request.prompt);
  } catch (error) {
    request.onBreak?.(loop.unfinishedMessages());
    throw error;
  }
}

class AgentLoop {
  private readonly state = new AgentRunState();
  private readonly requests: ModelRequests;
  /**
   * Only ever appended to: newMessages finds the turn by the length of the history, so removing or
   * inserting an earlier entry would shift that boundary.
   */
  private readonly messages: AgentMessage[];
  private tools: readonly ToolDefinition[] = [];
  private content = '';
  /** The words of a reply that is not whole yet. */
  private growing = '';
  private usage: TokenUsage | null = null;
  /**
   * Set when text already shown will be followed by a new reply. The blank line waits for the
   * first text delta, so a reply that holds only tool calls adds none.
   */
  private separateNextText = false;

  constructor(private readonly request: ChatRequest) {
    this.messages = [...request.history];
    this.requests = new ModelRequests(request, (event) => this.report(event));
  }

  async run(prompt: AgentMessage): Promise<ChatResult> {
    let reply = await this.answer(prompt);
    const notice = this.findCorrection(reply);
    if (notice) {
      this.state.reopen();
      this.separateNextText = this.content !== '';
      reply = await this.answer(userMessage(notice));
    }

    // Judged by the last reply alone; when a correction was sent, that is the second answer.
    const truncated = reply.stopReason === 'length';
    return {
      content: this.content,
      usage: this.usage,
      finishReason: truncated ? 'length' : 'stop',
      truncated,
      omitsOldest: this.requests.omitsOldest,
      taskStatus: this.state.taskStatus,
      stopReason: this.state.stopReason,
      pendingConfirmation: this.state.pendingConfirmation,
      retriedPhantomClaim: Boolean(notice),
      newMessages: this.newMessages(),
    };
  }

  /** No provider takes a call without a result. */
  unfinishedMessages(): AgentMessage[] {
    const messages = this.newMessages();
    const answered = messages.flatMap((message) => (message.role === 'toolResult' ? message.toolCallId : []));
    // With calls a and b in one reply and a result for a only, b is open and gets the BROKEN_OFF
    // result.
    const open = messages.flatMap(toolCallsOf).filter(({ id }) => !answered.includes(id));
    const results = open.map((call) => toResult(call, toToolOutput(BROKEN_OFF)));
    // The partial reply goes last, after the results of earlier calls, and is left out when it is
    // only whitespace.
    const words = this.growing.trim() ? [assistantMessage(this.growing, this.request.model)] : [];
    return [...messages, ...results, ...words];
  }

  private newMessages(): AgentMessage[] {
    return this.messages.slice(this.request.history.length);
  }

  /** Answers the model's last reply. */
  private async answer(prompt: AgentMessage): Promise<AgentAssistantMessage> {
    this.messages.push(prompt);
    for (;;) {
      const reply = await this.ask();
      const calls = toolCallsOf(reply);
      // One at a time, so results are appended in the order of the calls and each call sees the
      // state its predecessors left.
      for (const call of calls) await this.call(call);
      // Checked after the calls, so a reply that still asks for tools while wrapping up has a
      // result for each of them before it is returned.
      if (calls.length === 0 || this.state.wrapUp) return reply;

      this.separateNextText = this.content !== '';
      this.state.endRound(() => isContextFull(this.messages));
      // Must follow endRound, which gets the context check and may settle the status; the prompt
      // is then the last message of the next request.
      if (this.state.taskStatus === 'incomplete') this.messages.push(userMessage(BUDGET_STOP_PROMPT));
    }
  }

  private async ask(): Promise<AgentAssistantMessage> {
    this.throwIfStopped();
    const { systemPrompt, requestOptions, abortSignal = requestOptions.signal } = this.request;
    const { wrapUp } = this.state;
    // The closing request keeps its tools: some services refuse a history with calls when none are declared.
    if (!wrapUp) this.tools = this.currentTools();

    const reply = await this.requests.send(
      { systemPrompt, messages: fitContext(this.messages), tools: this.tools },
      { ...requestOptions, signal: abortSignal, toolChoice: wrapUp ? 'none' : undefined },
    );
    // The whole reply takes the place of its streamed text. Without this reset, unfinishedMessages
    // would add the same words a second time.
    this.growing = '';
    this.messages.push(reply);
    this.usage = addUsage(this.usage, reply.usage);
    return reply;
  }

  private currentTools(): readonly ToolDefinition[] {
    if (this.request.disableTools) return [];
    return this.request.toolSession.getTools().filter((tool) => this.state.offers(tool.function.name));
  }

  /** A call that is not run gets its result all the same: no provider takes a history without. */
  private async call(call: ToolCallBlock): Promise<void> {
    const { name } = call;
    const isBlocked = this.state.wrapUp || this.request.disableTools;
    this.request.onChunk?.({ type: 'tool_start', name, args: call.arguments });
    // The arguments don't matter here: a blocked call gets the refusal as its output and then
    // takes the same path as one that ran, including record and both chunks.
    const output = toToolOutput(isBlocked ? TOOLS_STOPPED : await this.runTool(call));
    this.state.record(call, output);
    this.messages.push(toResult(call, output));
    this.request.onChunk?.({ type: 'tool_end', name, result: output.publicResult });
    // Calls of the same reply that are still to come appear here as broken off, so a copy saved at
    // this moment can be continued.
    this.request.onToolResult?.(this.unfinishedMessages());
    // Only after the result is stored, so a stop during a tool does not lose what that tool
    // answered.
    this.throwIfStopped();
  }

  private runTool(call: ToolCallBlock): Promise<string> {
    const onChunk = (chunk: ChatChunk) => {
      // Text from a tool joins the turn's content as a paragraph of its own, but not growing, so
      // it never becomes part of an assistant message.
      if (chunk.type !== 'content') this.request.onChunk?.(chunk);
      else this.say(this.content ? `\n\n${chunk.content}` : chunk.content);
    };
    return runToolCall(call, { ...this.request, onChunk });
  }

  private findCorrection(reply: AgentAssistantMessage): string | null | undefined {
    const { pendingConfirmation, taskStatus } = this.state;
    // A turn that waits for confirmation, ran out of budget or had no tools is not asked to try
    // again.
    if (pendingConfirmation || taskStatus === 'incomplete' || this.request.disableTools) return null;
    return this.request.phantomNudge?.(assistantText(reply));
  }

  private report(event: ReplyEvent): void {
    if (event.type === 'toolcall_start')
      this.request.onChunk?.({ type: 'tool_call_prepare', name: event.name });
    if (event.type !== 'text_delta') return;
    if (this.separateNextText) this.say('\n\n');
    this.separateNextText = false;
    // The separator above goes to content only; the stored words of the reply don't begin with a
    // blank line.
    this.growing += event.delta;
    this.say(event.delta);
  }

  private say(content: string): void {
    this.content += content;
    this.request.onChunk?.({ type: 'content', content });
  }

  private throwIfStopped(): void {
    if (this.request.abortSignal?.aborted) throw abortError();
  }
}

function toResult({ id, name }: ToolCallBlock, { content, hasFailed }: ToolOutput): ToolResultMessage {
  return {
    role: 'toolResult',
    toolCallId: id,
    toolName: name,
    content,
    isError: hasFailed,
    timestamp: Date.now(),
  };
}
