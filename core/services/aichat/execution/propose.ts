import { errorMessage } from '../../../../common/errorMessage';
import type { ActionContext, ToolArguments } from '../../../../common/types/ai/conversation';
import type { Engine } from '../engine';
import { refusal } from './answers';
import { proposeCanvas } from './canvasProposal';
import { settleCanvasUpdate } from './canvasUpdate';
import type { KnownNotes } from './KnownNotes';
import { prepareNoteEdit } from './noteEditProposal';
import type { PendingActionStore } from './PendingActionStore';
import { withRecordNames } from './recordNames';
import { settleArguments } from './settleArguments';
import { proposeWidget } from './widgetProposal';

const CANVAS_TOOLS = new Set(['create_whiteboard', 'update_whiteboard']);
const WIDGET_CODE_TOOLS = new Set(['create_widget', 'update_widget']);

interface WriteCall {
  readonly name: string;
  readonly args: ToolArguments;
  readonly actionContext?: ActionContext | null;
  readonly knownNotes?: KnownNotes;
}

/** Makes a card of a call that would write. What can be tried is tried first, and a call that fails gets no card. */
export async function propose(call: WriteCall, engine: Engine, store: PendingActionStore): Promise<object> {
  const { name } = call;
  // A card names a widget's tried draft and its permissions, never on the model's word.
  const { draft_id: _untried, permissions: _claimed, ...args } = call.args;
  const context = cardContext(name, call.actionContext);
  const named = (settled: ToolArguments) => withRecordNames(name, settled, engine);
  const { widgetService } = engine.optional;
  try {
    if (CANVAS_TOOLS.has(name)) {
      const settled = name === 'update_whiteboard' ? await settleCanvasUpdate(args, context, engine) : args;
      return await proposeCanvas({ name, args: named(settled), context }, engine, store);
    }
    if (WIDGET_CODE_TOOLS.has(name) && (args.code || args.edits) && widgetService) {
      return await proposeWidget({ name, args, context }, widgetService, engine, store);
    }
    if (name === 'edit_note') {
      const edit = prepareNoteEdit(args, engine.noteDAO, call.knownNotes);
      return await store.create(name, named(edit.args), context, edit);
    }
    return await store.create(name, named(await settleArguments(name, args, engine)), context);
  } catch (error) {
    return refusal(errorMessage(error));
  }
}

/** The pictures of a request are large, and only whiteboards and widgets have a use for them. */
export function cardContext(name: string, context: ActionContext | null | undefined): ActionContext | null {
  if (!context || CANVAS_TOOLS.has(name) || WIDGET_CODE_TOOLS.has(name)) return context ?? null;
  const { referenceImages: _pictures, ...others } = context;
  return others;
}
