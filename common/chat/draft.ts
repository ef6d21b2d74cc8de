/*
 * Builds up the state of a streaming reply, one chunk at a time. `emptyDraft` gives the start and
 * `applyChunk` returns the next state: text is appended, tool chunks open and close markers, and
 * step chunks go through `applyStepChunk`. Order matters, since a tool's end can close only a
 * marker that its start has added. The answer that closes a marker may also leave a card on it.
 */
import type { StepChunk } from '../types/ai/actionExecution';
import type { StreamDraft } from '../types/ai/aiSession';
import type { ChatChunk } from '../types/ai/chatChunk';
import type { PendingAction, StepNode, ToolMarker } from '../types/ai/conversation';
import { WARNING_SIGN } from './messageModel';

/** What is read of a tool's answer; a proposal carries its card. */
interface ToolAnswer extends Partial<PendingAction> {
  readonly requiresConfirmation?: boolean;
  readonly message?: string;
}

export function emptyDraft(): StreamDraft {
  return { streamContent: '', toolCalls: [], steps: [], activeTool: null };
}

/** Never changes a draft: one that has been handed out stays as it was. */
export function applyChunk(draft: StreamDraft, chunk: ChatChunk | null | undefined): StreamDraft {
  switch (chunk?.type) {
    case 'content':
      return { ...draft, streamContent: draft.streamContent + (chunk.content ?? '') };
    case 'error':
      // `spokenText` finds the notice of a failed reply by this blank line, sign and space, so
      // both must keep the same form.
      return { ...draft, streamContent: `${draft.streamContent}\n\n${WARNING_SIGN} ${chunk.content}` };
    case 'tool_call_prepare':
      // Shows the tool's name early; the marker comes with `tool_start`.
      return { ...draft, activeTool: chunk.name ?? null };
    case 'tool_start': {
      const { name, args } = chunk;
      return { ...draft, activeTool: name, toolCalls: [...draft.toolCalls, { name, args, done: false }] };
    }
    case 'tool_end':
      return {
        ...draft,
        activeTool: null,
        toolCalls: closeMarker(draft.toolCalls, chunk.name, chunk.result),
      };
    case 'step_start':
    case 'step_token':
    case 'step_update':
    case 'step_end':
      return { ...draft, steps: applyStepChunk(draft.steps, chunk) };
    default:
      return draft;
  }
}

/** Also for the steps of a card that is being executed, which belong to no draft. */
export function applyStepChunk(steps: readonly StepNode[], chunk: StepChunk): readonly StepNode[] {
  // A chunk for an unknown id creates the step at the end of the list. A known step is replaced in
  // its place, and the others stay the same objects.
  const old = steps.find(({ id }) => id === chunk.stepId);
  const step = changeStep(old ?? { id: chunk.stepId }, chunk);
  return old ? steps.map((other) => (other === old ? step : other)) : [...steps, step];
}

function changeStep(step: StepNode, chunk: StepChunk): StepNode {
  if (chunk.type === 'step_token') return { ...step, content: (step.content ?? '') + (chunk.token ?? '') };

  // Merged key by key: `{ words: 0, order: 1 }` with `{ words: 1 }` gives `{ words: 1, order: 1
  // }`.
  const meta = { ...step.meta, ...chunk.meta };
  if (chunk.type === 'step_start') {
    const { parentId, stepType, title = '' } = chunk;
    // Starting a known id again empties its content, but its earlier meta stays underneath the
    // new.
    return { ...step, parentId, stepType, title, status: 'running', content: '', meta };
  }
  const isEnd = chunk.type === 'step_end';
  // A step that ends without a status is done. An update without one leaves the status alone.
  const status = chunk.status ?? (isEnd ? 'done' : undefined);
  return {
    ...step,
    ...(chunk.title !== undefined && { title: chunk.title }),
    ...(status !== undefined && { status }),
    ...(isEnd && chunk.content !== undefined && { content: chunk.content }),
    ...(chunk.meta && { meta }),
  };
}

function closeMarker(markers: readonly ToolMarker[], name: string, result: string): readonly ToolMarker[] {
  // Chunks carry no call id here, so a result goes to the oldest open marker of that name. Calls
  // of one tool must therefore end in the order in which they started.
  const open = markers.find((marker) => marker.name === name && !marker.done);
  if (!open) return markers;

  const answer = readAnswer(result);
  const action = toPendingAction(answer, name);
  // An empty text falls through to the next choice, so an answer with nothing but an error shows
  // it as the summary too.
  const summary = answer.summary || answer.message || answer.error;
  const closed: ToolMarker = {
    ...open,
    done: true,
    ...(action && { action }),
    ...(summary && { summary }),
    ...(answer.error && { error: answer.error }),
  };
  return markers.map((marker) => (marker === open ? closed : marker));
}

function readAnswer(result: string | ToolAnswer): ToolAnswer {
  try {
    // The JSON text `null` parses without an error, hence the fallback to an empty answer.
    return (typeof result === 'string' ? JSON.parse(result) : result) ?? {};
  } catch {
    return {};
  }
}

/** What the answer holds besides is meant for the model. */
function toPendingAction(answer: ToolAnswer, toolName: string): PendingAction | null {
  const { requiresConfirmation, actionId, name, args, context, summary, label, preview, memoryReview } =
    answer;
  // A refused proposal can ask for confirmation and still have no id. Without an id, no later
  // patch could find the card.
  if (!requiresConfirmation || !actionId) return null;
  return {
    actionId,
    name: name || toolName,
    args: args ?? {},
    context: context ?? null,
    summary: summary ?? '',
    label: label ?? '',
    ...(preview && { preview }),
    ...(memoryReview && { memoryReview }),
  };
}
