import { drawingDigest } from '../../../../common/drawingDigest';
import type { ActionContext, ToolArguments } from '../../../../common/types/ai/conversation';
import { findByGivenId, textOf } from '../../../utils/givenValues';
import type { Engine } from '../engine';
import { readLiveElements } from '../tools/handlers/canvas';
import { safeJsonParse } from '../utils/safeJsonParse';

/**
 * The arguments of `update_whiteboard` in a form that can be read in one way only. The card's line, the trial and the
 * page that draws all read them, and a yes to "append" must not replace a board. Throws with a text for the model.
 */
export async function settleCanvasUpdate(
  { mode, action, patch, _base_hash: _claimed, replaced_elements: _count, ...others }: ToolArguments,
  context: ActionContext | null,
  engine: Pick<Engine, 'hooks' | 'noteDAO'>,
): Promise<ToolArguments> {
  const changes = patch && typeof patch === 'string' ? safeJsonParse(patch) : patch;
  // Without a target it would be whichever board is open at the moment of the yes.
  const target =
    others.target_note_id ||
    context?.selectedNoteId ||
    context?.currentNoteId ||
    (await engine.hooks.getCurrentNote?.())?.id;
  const settled = { ...others, ...(target && { target_note_id: target }) };
  if (changes) return { ...settled, patch: changes };

  const how = readMode(mode || action);
  return { ...settled, mode: how, ...(how === 'replace' && describeReplaced(target, engine)) };
}

/** By the hash the page notices that the user has gone on drawing while the card waited. */
function describeReplaced(target: unknown, { noteDAO }: Pick<Engine, 'noteDAO'>): ToolArguments {
  const board = findByGivenId(noteDAO, target);
  const elements = board && readLiveElements(board.content);
  return elements ? { _base_hash: drawingDigest(elements), replaced_elements: elements.length } : {};
}

function readMode(given: unknown): 'append' | 'replace' {
  const mode = textOf(given).trim().toLowerCase() || 'append';
  if (mode === 'append' || mode === 'replace') return mode;
  throw new Error('mode 只能是 append 或 replace（局部修改请给 patch）');
}
