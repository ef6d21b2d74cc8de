import type { AppClassProperties } from '@excalidraw/excalidraw/types';
import { isRecord } from '../../../common/isRecord';
import type { WhiteboardFileMap } from '../../../common/types/notes/whiteboard';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import { findPart } from '../panels/componentParts';
import type { DrawingApi } from './componentScene';
import { keepErased } from './keepErased';
import { type LateElements, LateStep, type Step } from './LateStep';
import { mendSteps, type StepRecorder } from './mendSteps';
import { isUnreadPicture } from './storedScene';

/** In the component's own form. The next step stands last. */
interface ComponentHistory extends StepRecorder {
  readonly undoStack: Step[];
  readonly redoStack: Step[];
  readonly onHistoryChangedEmitter: {
    readonly trigger: (stacks: Readonly<Record<'isUndoStackEmpty' | 'isRedoStackEmpty', boolean>>) => void;
  };
}

/** What can be undone and redone on a board, with all that this takes. */
export interface BoardSteps {
  readonly done: readonly Step[];
  readonly undone: readonly Step[];
  /** Also erased ones, which a step may bring back. */
  readonly elements: ReturnType<DrawingApi['getSceneElementsIncludingDeleted']>;
  /** Those of erased pictures: the note no longer names them. */
  readonly files: ReturnType<DrawingApi['getFiles']>;
  /** Where those are that had not been read yet. */
  readonly unread: WhiteboardFileMap;
  /** The note doesn't hold it after a hasty leave. */
  readonly view: Pick<ReturnType<DrawingApi['getAppState']>, 'scrollX' | 'scrollY' | 'zoom'>;
}

/** No keyboard has it, and no action wants it. */
const MEETING_KEY = 'ZezarMeeting';
const histories = new WeakMap<DrawingApi, ComponentHistory>();

/** Has a new component ask its actions for a key. Before, nothing is known of its steps. */
export function meetComponent(container: HTMLElement): void {
  const press = new KeyboardEvent('keydown', { key: MEETING_KEY, bubbles: true });
  findPart(container, 'root')?.dispatchEvent(press);
}

/** The component shows itself to nobody but the actions that it asks whether a key is theirs. */
export function noteHistory(api: DrawingApi, app: AppClassProperties): void {
  const history: unknown = 'history' in app ? app.history : undefined;
  if (!isHistory(history) || histories.get(api) === history) return;
  histories.set(api, history);
  mendSteps(history);
}

/** Nothing while there is no step. */
export function readSteps(api: DrawingApi, stored: WhiteboardFileMap): BoardSteps | undefined {
  const history = histories.get(api);
  if (!history || history.undoStack.length + history.redoStack.length === 0) return undefined;
  const elements = api.getSceneElementsIncludingDeleted().filter((element) => !isUnreadPicture(element));
  const erased = elements.flatMap((element) =>
    element.type === 'image' && element.isDeleted && element.fileId ? [element.fileId] : [],
  );
  const isErased = (id: string) => erased.some((fileId) => fileId === id);
  const read = api.getFiles();
  const files = Object.entries(read).filter(([id]) => isErased(id));
  const unread = Object.entries(stored).filter(([id]) => isErased(id) && !read[id]);
  const { scrollX, scrollY, zoom } = api.getAppState();
  return {
    done: [...history.undoStack],
    undone: [...history.redoStack],
    elements,
    files: Object.fromEntries(files),
    unread: Object.fromEntries(unread),
    view: { scrollX, scrollY, zoom },
  };
}

/** To a new component that shows the same board. What others have done there meanwhile stays as it is. */
export function giveBackSteps(
  component: DrawingComponent,
  api: DrawingApi,
  { done, undone, elements, files }: BoardSteps,
): void {
  const history = histories.get(api);
  if (!history) return;
  api.addFiles(Object.values(files));
  api.updateScene({
    elements: keepErased(component, api.getSceneElementsIncludingDeleted(), elements),
    captureUpdate: component.CaptureUpdateAction.NEVER,
  });
  history.undoStack.push(...done);
  history.redoStack.push(...undone);
  tellOfSteps(history);
}

/**
 * For what comes later but belongs to the last step, or to a new one while nothing of it is there. Nothing where no steps are
 * known.
 */
export function keepStepOpen(
  component: DrawingComponent,
  api: DrawingApi,
  hasBegun: boolean,
): LateElements | undefined {
  const history = histories.get(api);
  if (!history) return undefined;
  const late = { ids: new Set<string>(), isAwaited: true, isUndone: false };
  const first = hasBegun ? history.undoStack.pop() : undefined;
  history.undoStack.push(new LateStep(component, late, first));
  history.redoStack.length = 0;
  tellOfSteps(history);
  return late;
}

function tellOfSteps({ undoStack, redoStack, onHistoryChangedEmitter }: ComponentHistory): void {
  onHistoryChangedEmitter.trigger({
    isUndoStackEmpty: undoStack.length === 0,
    isRedoStackEmpty: redoStack.length === 0,
  });
}

function isHistory(value: unknown): value is ComponentHistory {
  return (
    isRecord(value) &&
    Array.isArray(value.undoStack) &&
    Array.isArray(value.redoStack) &&
    typeof value.record === 'function' &&
    isRecord(value.onHistoryChangedEmitter) &&
    typeof value.onHistoryChangedEmitter.trigger === 'function'
  );
}
