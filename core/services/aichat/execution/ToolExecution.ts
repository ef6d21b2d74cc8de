/*
 * Takes a tool call from the model and brings back the JSON text that answers it. A call is first
 * held against the tools disabled for the request and passed through withoutBlanks, then goes one
 * of three ways: into the document drafts, to propose for a card, or to dispatchTool with services
 * gathered from the engine. The parts of a long document share one DocumentDrafts per instance,
 * and the finished document either comes back into execute as save_document or is stored as a
 * card.
 */
import { isWriteTool } from '../../../../common/chat/toolNames';
import type { TurnOptions } from '../../../../common/types/ai/aiSession';
import type { ToolArguments } from '../../../../common/types/ai/conversation';
import { getInstance } from '../../../dao/DatabaseManager';
import { findByGivenId } from '../../../utils/givenValues';
import type { AgentMessage } from '../../llm/types';
import type { ToolRuntime } from '../agent/types';
import type { Engine } from '../engine';
import { dispatchTool } from '../tools/dispatcher';
import type { ToolServices } from '../tools/types';
import { withoutBlanks } from '../tools/withoutBlanks';
import { announceWrites } from './announceWrites';
import { refusal, withShortHint } from './answers';
import { DocumentDrafts } from './DocumentDrafts';
import type { KnownNotes } from './KnownNotes';
import type { PendingActionStore } from './PendingActionStore';
import { cardContext, propose } from './propose';

const PART_NOTE = '已追加。继续调用 write_document（带上 doc_id）写下一部分；最后一部分设 finished: true。';
const FINISHED_NOTE =
  '长文已写完并生成「保存为笔记」的确认卡。用一两句话说明写了什么，不要在回复里重复正文。';

export interface ExecutionOptions
  extends ToolRuntime,
    Pick<TurnOptions, 'requireConfirmation' | 'disabledTools' | 'actionContext' | 'contextPackage'> {
  readonly knownNotes?: KnownNotes;
  /** What the model has seen before this turn. */
  readonly transcript?: readonly AgentMessage[];
}

/** Where every call of a tool ends up: one that reads runs at once, one that writes becomes a card. */
export class ToolExecution {
  /**
   * The parts of one document come in separate calls, so these must reach the same ToolExecution
   * to meet in the same drafts.
   */
  private readonly documents = new DocumentDrafts();

  constructor(
    private readonly engine: Engine,
    private readonly store: PendingActionStore,
  ) {}

  /** Answers JSON text. What a handler throws passes through. */
  async execute(name: string, given: ToolArguments, options: ExecutionOptions = {}): Promise<string> {
    if (options.disabledTools?.includes(name)) {
      const error = `工具 ${name} 在本次请求中不可用，请不要再次调用它，直接基于已有文本信息回答。`;
      return JSON.stringify({ ...refusal(error), disabled: true });
    }
    const args = withoutBlanks(given);
    // Stands before the question of confirmation, because a part that doesn't finish the document
    // saves nothing and needs no card; writeDocument asks it for the finished text.
    if (name === 'write_document') return JSON.stringify(await this.writeDocument(args, options));
    // Just an explicit false skips the card. With the default options a write tool ends in a
    // proposal.
    if (options.requireConfirmation !== false && isWriteTool(name)) {
      const { actionContext, knownNotes } = options;
      const call = { name, args, actionContext, knownNotes };
      return JSON.stringify(await propose(call, this.engine, this.store));
    }

    const { onChunk, abortSignal } = options;
    // A closure, so that a write doesn't start before whenWritable calls it.
    const run = () => dispatchTool(name, args, { onChunk, abortSignal }, this.services(options));
    const answer = await (isWriteTool(name) ? getInstance().whenWritable(run) : run());
    // Reached for reads too, which announceWrites ignores as their names aren't in its table. If
    // the tool throws, nothing is announced.
    announceWrites(name, args, answer, this.engine);
    return answer;
  }

  private async writeDocument(args: ToolArguments, options: ExecutionOptions): Promise<object> {
    const document = this.documents.append(args, options.transcript);
    if ('error' in document) return refusal(document.error);

    const { id: doc_id, title, content, part, parts, chars, headings } = document;
    // Until the document is whole, it stands nowhere else.
    options.onChunk?.({ type: 'content', content: part });
    if (!document.isFinished) return { success: true, doc_id, parts, chars, headings, note: PART_NOTE };
    if (options.requireConfirmation === false) {
      // Going through execute again gives the save its whenWritable and its announcement. The
      // false must be passed on, or the save would become a card and not a saved note.
      const saved = await this.execute('save_document', { title, content }, { requireConfirmation: false });
      return { ...JSON.parse(saved), doc_id, chars };
    }
    const context = cardContext('save_document', options.actionContext);
    // Stored without propose, since the text comes from the drafts and needs no settling; chars
    // and headings go along for the card.
    const proposal = await this.store.create('save_document', { title, content, chars, headings }, context);
    return { ...withShortHint(proposal), doc_id, chars, note: FINISHED_NOTE };
  }

  private services({ contextPackage, knownNotes }: ExecutionOptions): ToolServices {
    const { aiService, noteDAO, todoDAO, optional, hooks } = this.engine;
    return {
      aiService,
      noteDAO,
      todoDAO,
      settingDAO: aiService.settingDAO,
      appSettings: contextPackage?.appSettings ?? {},
      noteService: optional.noteService,
      mem0Service: optional.mem0Service,
      webSearchService: optional.webSearchService,
      widgetService: optional.widgetService,
      automationScheduler: hooks.automationScheduler,
      // A request may come from any window, so it says itself which note it is about, or that there is none.
      getCurrentNote: contextPackage
        ? async () => findByGivenId(noteDAO, contextPackage.currentNote?.id)
        : hooks.getCurrentNote,
      knownNotes,
    };
  }
}
