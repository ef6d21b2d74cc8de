import { applyStepChunk } from '../../../common/chat/draft';
import type { ActionProgress, StepChunk } from '../../../common/types/ai/actionExecution';
import { requireBridge } from '../../api/bridge';
import { useActionStepsStore, useWidgetProgressStore } from './progressStores';

const queued = new Map<string, StepChunk[]>();
let isListening = false;
let isFrameAsked = false;

/** Lets the steps of the cards that this page runs reach their store, once in a frame however many arrive. */
export function ensureActionProgressListener(): void {
  if (isListening) return;
  requireBridge().ai.onActionProgress(enqueue);
  isListening = true;
}

/** Also what still waits for its frame, which would show on the card's next run. */
export function clearActionProgress(actionId: string): void {
  queued.delete(actionId);
  useActionStepsStore.getState().clear(actionId);
  useWidgetProgressStore.getState().clear(actionId);
}

function enqueue({ actionId, chunk }: Partial<ActionProgress>): void {
  if (!actionId || !chunk) return;
  const chunks = queued.get(actionId) ?? [];
  chunks.push(chunk);
  queued.set(actionId, chunks);
  if (!isFrameAsked) requestAnimationFrame(storeQueued);
  isFrameAsked = true;
}

function storeQueued(): void {
  isFrameAsked = false;
  const { byAction, setSteps } = useActionStepsStore.getState();
  for (const [actionId, chunks] of queued)
    setSteps(actionId, chunks.reduce(applyStepChunk, byAction[actionId] ?? []));
  queued.clear();
}
