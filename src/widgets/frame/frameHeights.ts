import { create } from 'zustand';
import { isDraftId } from '../../../common/widgetDraftId';
import { StoredItem } from '../../store/StoredItem';

interface FramePlace {
  readonly instanceId: string;
  readonly surface: string;
}

interface Heights {
  readonly heights: Readonly<Record<string, number>>;
}

const item = new StoredItem({ name: 'zezar-widget-heights' });
const useHeights = create<Heights>(() => item.layOver<Heights>({ heights: {} }));
item.follow(useHeights, ({ heights }) => ({ heights }));

const keyOf = ({ instanceId, surface }: FramePlace) => `${surface}:${instanceId}`;

/** How high the widget stood there last. It keeps that room until it has drawn itself, so that nothing below it moves. */
export function findFrameHeight(place: FramePlace): number | undefined {
  return useHeights.getState().heights[keyOf(place)];
}

export function keepFrameHeight(place: FramePlace, height: number): void {
  if (isDraftId(place.instanceId) || findFrameHeight(place) === height) return;
  useHeights.setState(({ heights }) => ({ heights: { ...heights, [keyOf(place)]: height } }));
}
