import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';

type Element = ReturnType<DrawingApi['getSceneElementsIncludingDeleted']>[number];
type Elements = ReadonlyMap<string, Element>;

/** What the component's history asks of each step. */
export interface Step {
  readonly inverse: () => Step;
  readonly applyLatestChanges: (elements: Elements) => Step;
  readonly applyTo: (
    elements: Elements,
    view: unknown,
    snapshot: unknown,
  ) => readonly [elements: Elements, view: unknown, isSeen: boolean];
}

/** What belongs to one step, although it comes only later. */
export interface LateElements {
  readonly ids: Set<string>;
  /** Then taking the step back is an answer to the user, also while nothing of it is there. */
  isAwaited: boolean;
  /** Then what comes now must not show until the step is redone. */
  isUndone: boolean;
}

/** A step of the history to which more is added after it was made. */
export class LateStep implements Step {
  constructor(
    private readonly component: DrawingComponent,
    private readonly late: LateElements,
    /** What was there at once. */
    private readonly first?: Step,
  ) {}

  inverse(): Step {
    return this.with(this.first?.inverse());
  }

  applyLatestChanges(elements: Elements): Step {
    return this.with(this.first?.applyLatestChanges(elements));
  }

  applyTo(...given: Parameters<Step['applyTo']>): ReturnType<Step['applyTo']> {
    const { late, component } = this;
    late.isUndone = !late.isUndone;
    const [elements, view, isSeen] = this.first?.applyTo(...given) ?? [given[0], given[1], false];
    const changed = new Map(elements);
    for (const id of late.ids) {
      const element = elements.get(id);
      if (element) changed.set(id, component.newElementWith(element, { isDeleted: late.isUndone }));
    }
    return [changed, view, isSeen || late.isAwaited || late.ids.size > 0];
  }

  private with(first?: Step): Step {
    return new LateStep(this.component, this.late, first);
  }
}
