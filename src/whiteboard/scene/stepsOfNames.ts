import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';

type Element = ExcalidrawElement & { readonly name?: string | null };
type ElementsById = ReadonlyMap<string, Element>;

/** Of the component, which compares what is drawn with what its steps know. */
export interface StepStore {
  readonly snapshot: { readonly elements: ElementsById; readonly appState: object };
  commit: (elements: ElementsById, view: { readonly editingFrame: string | null }) => void;
  captureIncrement: (elements: ElementsById, view: object) => void;
}

/**
 * By itself the component makes no step of a shape's link and of a frame's name: the next undoing would take away what came
 * before them, or them together with what was drawn after.
 */
export function makeStepsOfNames(store: StepStore): void {
  const { commit } = store;
  store.commit = (elements, view) => {
    commit.call(store, elements, view);
    // Its name changes with each letter.
    if (view.editingFrame) return;
    const { snapshot } = store;
    const renamed = [...elements].filter(([id, element]) => isRenamed(snapshot.elements.get(id), element));
    // Nothing else: the user may already be drawing the next shape.
    if (renamed.length > 0)
      store.captureIncrement(new Map([...snapshot.elements, ...renamed]), snapshot.appState);
  };
}

function isRenamed(before: Element | undefined, now: Element): boolean {
  if (!before || now.isDeleted) return false;
  return before.link !== now.link || before.name !== now.name;
}
