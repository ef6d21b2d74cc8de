import type { ActionContext, ToolArguments } from '../../../../common/types/ai/conversation';
import type { Hooks } from '../engine';
import { textOf } from '../tools/arguments';
import { safeJsonParse } from '../utils/values';

/**
 * The arguments of `update_whiteboard` in a form that can be read in one way only. The card's line, the trial and the
 * page that draws all read them, and a yes to "append" must not replace a board. Throws with a text for the model.
 */
export async function settleCanvasUpdate(
  { mode, action, patch, ...others }: ToolArguments,
  context: ActionContext | null,
  hooks: Hooks,
): Promise<ToolArguments> {
  const changes = patch && typeof patch === 'string' ? safeJsonParse(patch) : patch;
  const how = changes ? { patch: changes } : { mode: readMode(mode || action) };

  // Without a target it would be whichever board is open at the moment of the yes.
  const hasTarget = others.target_note_id || context?.selectedNoteId || context?.currentNoteId;
  const shown = hasTarget ? null : await hooks.getCurrentNote?.();
  return { ...others, ...how, ...(shown && { target_note_id: shown.id }) };
}

function readMode(given: unknown): 'append' | 'replace' {
  const mode = textOf(given).trim().toLowerCase() || 'append';
  if (mode === 'append' || mode === 'replace') return mode;
  throw new Error('mode 只能是 append 或 replace（局部修改请给 patch）');
}
