type Places = Readonly<Record<'x' | 'y' | 'width' | 'height' | 'angle', number>>;
type Element = Places & {
  readonly type: string;
  readonly isDeleted: boolean;
  readonly frameId: string | null;
};
type Elements = ReadonlyMap<string, Element>;

/** What a step does to the elements, in the component's own form. */
interface ElementsChange {
  readonly isEmpty: () => boolean;
}

/** What it does to the view. */
interface ViewChange {
  readonly delta: { readonly inserted: object };
}

export interface StepRecorder {
  record: (elements: ElementsChange, view: ViewChange) => void;
}

/** What all changes of elements share. */
interface ChangeClass {
  redrawBoundArrows: (elements: Elements, changed: Elements) => void;
  readonly prototype: { applyTo: (elements: Elements, ...others: readonly unknown[]) => unknown };
}

const mended = new WeakSet<object>();

/** Has each step back or forth give exactly what was drawn, and each press take one. */
export function mendSteps(history: StepRecorder): void {
  const record = history.record.bind(history);
  history.record = (elements, view) => {
    const changes: unknown = elements.constructor;
    if (isChangeClass(changes) && !mended.has(changes)) {
      mended.add(changes);
      keepPlaces(changes);
    }
    // By itself the component makes steps of choosing a shape, and of beginning and ending to crop a picture.
    if (!elements.isEmpty() || 'viewBackgroundColor' in view.delta.inserted) record(elements, view);
  };
}

/**
 * After each step the component lays arrows anew to the shapes that they point at, and not as they were drawn. Only those that
 * the step doesn't know have to follow a shape that it moves. And what comes back before its frame would be left outside.
 */
function keepPlaces(changes: ChangeClass): void {
  const { redrawBoundArrows, prototype } = changes;
  const { applyTo } = prototype;
  let before: Elements = new Map();
  prototype.applyTo = function (elements, ...others) {
    before = elements;
    return applyTo.call(this, elements, ...others);
  };
  changes.redrawBoundArrows = (elements, changed) => {
    for (const [id, element] of changed) {
      const { frameId = null, isDeleted = false } = before.get(id) ?? {};
      const isTakenOut = isDeleted && frameId && !element.isDeleted && !element.frameId;
      if (isTakenOut && elements.get(frameId)?.isDeleted) Object.assign(element, { frameId });
    }
    const unknown = [...elements].filter(([id, { type }]) => type !== 'arrow' || !changed.has(id));
    const moved = [...changed].filter(([id, element]) => isMoved(before.get(id), element));
    redrawBoundArrows.call(changes, new Map(unknown), new Map(moved));
  };
}

function isMoved(before: Places | undefined, now: Places): boolean {
  const places = ['x', 'y', 'width', 'height', 'angle'] as const;
  return places.some((place) => before?.[place] !== now[place]);
}

function isChangeClass(value: unknown): value is ChangeClass {
  return (
    typeof value === 'function' &&
    'redrawBoundArrows' in value &&
    typeof value.redrawBoundArrows === 'function' &&
    typeof value.prototype?.applyTo === 'function'
  );
}
