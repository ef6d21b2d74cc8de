import type {
  WhiteboardAppState,
  WhiteboardElement,
  WhiteboardImages,
} from '../../../common/types/notes/whiteboard';
import type { Drawing } from '../../utils/whiteboards/drawingComponent';
import { normalizeWhiteboardAppState } from '../../utils/whiteboards/whiteboardContent';

interface ElementMark {
  readonly id: string;
  readonly version: unknown;
  readonly versionNonce: unknown;
  readonly isDeleted: boolean;
}

/** A drawing at one moment. */
export interface Snapshot extends Drawing {
  /** The component changes its elements, and their list, in place: only a copy can tell what they were. */
  readonly marks: readonly ElementMark[];
}

export function takeSnapshot({ elements, appState, files }: Drawing): Snapshot {
  const marks = elements.map(({ id, version, versionNonce, isDeleted = false }) => ({
    id,
    version,
    versionNonce,
    isDeleted,
  }));
  return { elements, appState: normalizeWhiteboardAppState(appState), files, marks };
}

/** The drawing as if these elements had come only later. */
export function withoutMarks(snapshot: Snapshot, ids: readonly string[] = []): Snapshot {
  return { ...snapshot, marks: snapshot.marks.filter(({ id }) => !ids.includes(id)) };
}

/** Scrolling, zooming and selecting change no content. It runs for each frame of a drag, so it looks no deeper. */
export function contentChanged(before: Snapshot, now: Drawing): boolean {
  return (
    elementsChanged(before.marks, now.elements) ||
    filesChanged(before.files, now.files) ||
    sceneSettingsChanged(before.appState, normalizeWhiteboardAppState(now.appState))
  );
}

/**
 * The elements of a drawing that was made from the one `before`, with what the user has done to that since: those added or
 * changed come as they are now, and those erased go.
 */
export function keepLaterElements<Element extends WhiteboardElement>(
  made: readonly Element[],
  { marks }: Snapshot,
  now: readonly Element[],
): readonly Element[] {
  const before = new Map(marks.map((mark) => [mark.id, mark]));
  const madeIds = new Set(made.map(({ id }) => id));
  const present = new Map(now.map((element) => [element.id, element]));
  const isLater = ({ id, version, versionNonce }: Element) =>
    before.get(id)?.version !== version || before.get(id)?.versionNonce !== versionNonce;
  return [
    ...made.flatMap((element) => {
      const shown = present.get(element.id);
      if (!shown) return before.has(element.id) ? [] : [element];
      return [isLater(shown) ? shown : element];
    }),
    // Also those that the drawing was made without: they hold what the user has just written.
    ...now.filter((element) => !madeIds.has(element.id) && isLater(element)),
  ];
}

export function viewportChanged(before: WhiteboardAppState, now: WhiteboardAppState): boolean {
  return (
    before.scrollX !== now.scrollX || before.scrollY !== now.scrollY || before.zoom?.value !== now.zoom?.value
  );
}

function elementsChanged(marks: readonly ElementMark[], elements: readonly WhiteboardElement[]): boolean {
  if (marks.length !== elements.length) return true;
  return elements.some(({ id, version, versionNonce, isDeleted = false }, index) => {
    const mark = marks[index];
    return (
      mark?.id !== id ||
      mark.version !== version ||
      mark.versionNonce !== versionNonce ||
      mark.isDeleted !== isDeleted
    );
  });
}

function filesChanged(before: WhiteboardImages, now: WhiteboardImages): boolean {
  if (before === now) return false;
  const entries = Object.entries(now);
  if (entries.length !== Object.keys(before).length) return true;
  const fields = ['id', 'dataURL', 'mimeType', 'created'] as const;
  return entries.some(([id, file]) => fields.some((field) => before[id]?.[field] !== file[field]));
}

function sceneSettingsChanged(before: WhiteboardAppState, now: WhiteboardAppState): boolean {
  const settings = ['viewBackgroundColor', 'currentItemFontFamily', 'gridModeEnabled', 'gridSize'] as const;
  return settings.some((setting) => before[setting] !== now[setting]);
}
