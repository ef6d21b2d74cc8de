import type { ExcalidrawElement } from '@excalidraw/excalidraw/element/types';
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from './componentScene';
import { findInHand } from './findInHand';
import { recordElements } from './recordElements';

export type Label = Extract<ExcalidrawElement, { readonly type: 'text' }>;

/** With the breaks and the size that its words need now. */
export function measureText(component: DrawingComponent, label: Label, container?: ExcalidrawElement): Label {
  const unbroken = { ...label, text: label.originalText };
  const measured = component.restoreElements(container ? [container, unbroken] : [unbroken], null, {
    refreshDimensions: true,
    repairBindings: true,
  });
  const { text, x, y, width, height } = measured.find((element) => element.type === 'text') ?? label;
  return component.newElementWith(label, { text, x, y, width, height });
}

interface KnownText {
  readonly fontFamily: number;
  readonly width: number;
  readonly height: number;
  /** The font may have yet to load. */
  readonly isNew?: boolean;
}

/**
 * A font that is chosen for the first time has yet to load. The component measures the text only then, and makes that no part
 * of the step: once the font is undone, the text would be drawn only as far as it reached in the other one.
 */
export class TextSizes {
  private readonly texts = new Map<string, KnownText>();

  constructor(
    private readonly component: DrawingComponent,
    private readonly api: DrawingApi,
  ) {}

  /** For each report of the component. */
  follow(elements: readonly ExcalidrawElement[]): void {
    // A font that is only being looked at belongs to no step yet.
    if (this.api.getAppState().currentHoveredFontFamily) return;
    const fitted = new Map<string, Label>();
    const measured = new Set<string>();
    for (const element of elements) {
      if (element.type !== 'text' || element.isDeleted) continue;
      const { id, fontFamily, width, height } = element;
      const known = this.texts.get(id);
      const isSameSize = known?.width === width && known.height === height;
      if (known?.fontFamily === fontFamily && isSameSize) continue;
      this.texts.set(id, { fontFamily, width, height });
      if (isSameSize) fitted.set(id, this.fit(element, elements));
      else if (known?.isNew && known.fontFamily === fontFamily) measured.add(id);
    }
    if (fitted.size > 0)
      this.api.updateScene({
        elements: this.api
          .getSceneElementsIncludingDeleted()
          .map((element) => fitted.get(element.id) ?? element),
        captureUpdate: this.component.CaptureUpdateAction.NEVER,
      });
    if (measured.size > 0 && !findInHand(this.api))
      recordElements(this.component, this.api, measured, this.component.CaptureUpdateAction.NEVER);
  }

  private fit(text: Label, elements: readonly ExcalidrawElement[]): Label {
    const container = elements.find(({ id }) => id === text.containerId);
    const fitted = measureText(this.component, text, container);
    const { id, fontFamily, width, height } = fitted;
    this.texts.set(id, { fontFamily, width, height, isNew: true });
    return fitted;
  }
}
