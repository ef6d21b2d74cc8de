/*
 * Carries out whiteboard cards in the page. It takes the card from the core, reads the notes, and
 * hands both to the executor for the card's name, along with the note operations and the task that
 * can stop it.
 */
import type { ActionOverrides } from '../../../common/types/ai/actionExecution';
import type { PendingAction } from '../../../common/types/ai/conversation';
import { findNoteById } from '../../utils/notes/noteLookup';
import { executeCreateWhiteboardToolAction } from '../../utils/whiteboards/canvasTools/executeCreateWhiteboardToolAction';
import { executeUpdateWhiteboardToolAction } from '../../utils/whiteboards/canvasTools/executeUpdateWhiteboardToolAction';
import { type ActionDeps, noteOperations, readNotes } from './actionDeps';
import type { ActionTask } from './actionTasks';
import { consumeAction, type Executed } from './execution';

/** Drawing needs the page's canvas engine, so the core can't do it. */
export async function executeWhiteboardAction(
  card: PendingAction,
  overrides: ActionOverrides | null,
  deps: ActionDeps,
  task: ActionTask,
): Promise<Executed> {
  // Comes first because it throws when the core refuses the card, and then nothing is drawn.
  const { args, context } = await consumeAction(card);
  const notes = await readNotes(deps);
  // A stop during the two waits above takes effect here.
  task.throwIfCancelled();
  const execute =
    card.name === 'create_whiteboard' ? executeCreateWhiteboardToolAction : executeUpdateWhiteboardToolAction;
  // Overrides are spread after the arguments, so they win where both have a key, and null adds
  // nothing.
  const { message, noteId } = await execute({
    ...noteOperations(deps),
    args: { ...args, ...overrides },
    actionContext: context,
    // The screen's own record may be from before the editors were saved.
    currentNote: findNoteById(notes, deps.currentNote?.id),
    notes,
    task,
  });
  return { message, noteId };
}
