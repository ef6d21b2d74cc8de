import { generateElementId } from '../../whiteboards/canvasText';
import type { ElementRecord } from '../elements/types';
import type { CanvasNode } from '../tree/types';

const FIXED_WIDTH_CONTAINERS = new Set(['group', 'stack.v', 'stack.h', 'grid']);
const ANCHOR_TYPES = new Set(['rectangle', 'ellipse', 'diamond', 'image']);

/** Finds how large a node is with the offered width (null: as it likes), and records that on it. */
export function measureCanvasNode(node: CanvasNode, offered: number | null): { w: number; h: number } {
  const fixed = fixedContainerWidth(node);
  const { w, h, place } = node.measure(
    node,
    fixed === undefined ? offered : Math.min(offered ?? fixed, fixed),
  );
  if (![w, h].every((size) => Number.isFinite(size) && size >= 0)) {
    throw new Error('画布布局尺寸无效，请检查容器宽度与内边距');
  }
  node._w = w;
  node._h = h;
  node._place = place;
  return { w, h };
}

/** The elements of a measured node, from the bottom up. Where it stands is recorded for connectors. */
export function placeCanvasNode(node: CanvasNode, x: number, y: number, given = node._w): ElementRecord[] {
  const width = keepsOwnWidth(node) ? node._w : given;
  node._x = x;
  node._y = y;
  node._wp = width;
  const drawn = (node._place?.({ x, y, width, height: node._h }) ?? []).filter((part) => part !== undefined);
  const elements = node.children.length === 0 && drawn.length > 1 ? joinParts(drawn) : drawn;
  if (node.id) node._el = elements.find(({ type }) => ANCHOR_TYPES.has(type));
  return elements;
}

/** Or whoever drags a card would leave its words behind. */
function joinParts(parts: readonly ElementRecord[]): ElementRecord[] {
  const groupIds = [generateElementId()];
  return parts.map((part) => ({ ...part, groupIds }));
}

export function fixedContainerWidth({ type, props }: CanvasNode): number | undefined {
  return FIXED_WIDTH_CONTAINERS.has(type) ? props.number('w') : undefined;
}

function keepsOwnWidth(node: CanvasNode): boolean {
  const isSizedRect = node.type === 'rect' && node.props.has('w');
  return isSizedRect || node.type === 'ellipse' || fixedContainerWidth(node) !== undefined;
}
