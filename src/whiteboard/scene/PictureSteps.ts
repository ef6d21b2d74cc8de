import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { keepStepOpen } from './componentSteps';
import { findInHand } from './findInHand';
import { recordElements } from './recordElements';
import { isUnreadPicture } from './storedScene';

/** After it has read a picture, the component still gives it its size. */
const SETTLE_MS = 2000;

/** As the history knows it. */
interface NewPicture {
  readonly version: unknown;
  readonly width: unknown;
  readonly readAt?: number;
}

/**
 * By itself the component makes no step of a picture that was dropped or pasted: the next undoing would take it away together
 * with the shape that was drawn after it.
 */
export class PictureSteps {
  private readonly pictures = new Map<string, NewPicture>();

  constructor(
    private readonly component: DrawingComponent,
    private readonly api: DrawingApi,
  ) {}

  /** For each report of the component. */
  follow(elements: readonly WhiteboardElement[]): void {
    const { IMMEDIATELY, NEVER } = this.component.CaptureUpdateAction;
    const isNew = (element: WhiteboardElement) =>
      !this.pictures.has(element.id) && isUnreadPicture(element) && !this.isInHand(element);
    this.forgetSettled(elements);
    // Its file and its size belong to the same step.
    const changed = elements.filter(({ id, version }) => {
      const known = this.pictures.get(id);
      return known && known.version !== version;
    });
    if (changed.length > 0) this.record(changed, NEVER);
    const added = elements.filter(isNew);
    if (added.length === 0) return;
    const step = keepStepOpen(this.component, this.api, false);
    for (const { id } of added) step?.ids.add(id);
    this.record(added, step ? NEVER : IMMEDIATELY);
  }

  /** Also one that the user has moved since, or made smaller. */
  private forgetSettled(elements: readonly WhiteboardElement[]): void {
    for (const { id, version, width } of elements) {
      const known = this.pictures.get(id);
      if (!known?.readAt) continue;
      const isUsers =
        known.version !== version && (known.width === width || findInHand(this.api)?.includes(id));
      if (isUsers || performance.now() - known.readAt > SETTLE_MS) this.pictures.delete(id);
    }
  }

  /** Of a picture that is chosen first and placed then, the component makes a step. */
  private isInHand({ id }: WhiteboardElement): boolean {
    const { pendingImageElementId, newElement } = this.api.getAppState();
    return id === pendingImageElementId || id === newElement?.id;
  }

  private record(found: readonly WhiteboardElement[], captureUpdate: 'IMMEDIATELY' | 'NEVER'): void {
    for (const { id, version, width, fileId } of found) {
      const readAt = this.pictures.get(id)?.readAt ?? (fileId ? performance.now() : undefined);
      this.pictures.set(id, { version, width, readAt });
    }
    recordElements(this.component, this.api, new Set(found.map(({ id }) => id)), captureUpdate);
  }
}
