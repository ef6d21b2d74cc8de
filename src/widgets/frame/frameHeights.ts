import { isDraftId } from '../../../common/widgetDraftId';
import { findDrawnSize, keepDrawnSize } from '../../utils/dom/drawnSizes';

interface FramePlace {
  readonly instanceId: string;
  readonly surface: string;
}

const nameOf = ({ instanceId, surface }: FramePlace) => `widget-frame/${surface}/${instanceId}`;

/** How high the widget stood there last. It keeps that room until it has drawn itself, so that nothing below it moves. */
export function findFrameHeight(place: FramePlace): number | undefined {
  return findDrawnSize(nameOf(place))?.[1];
}

export function keepFrameHeight(place: FramePlace, height: number): void {
  // The place gives a frame its width.
  if (!isDraftId(place.instanceId)) keepDrawnSize(nameOf(place), [0, height]);
}
