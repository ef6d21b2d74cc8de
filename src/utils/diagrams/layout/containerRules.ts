import type { ElementRecord } from '../elements/types';
import { largest, lineUp, spanWithGaps } from '../lists';
import type { Props } from '../tree/Props';
import type { CanvasNode } from '../tree/types';
import { fixedContainerWidth, measureCanvasNode, placeCanvasNode } from './dispatch';

const DEFAULT_GAP = 20;
/** What padding, squeezing and columns always leave for the content. */
export const MIN_CONTENT_WIDTH = 40;

/** Those that have a box which can grow. */
const STRETCHABLE_PRIMITIVES = new Set([
  'card',
  'stat',
  'group',
  'stack.v',
  'callout',
  'quote',
  'list',
  'rect',
  'image',
  'table',
]);

interface Spacing {
  readonly padding: number;
  readonly gap: number;
  /** The offered width without the padding. */
  readonly inner: number | null;
}

export function readGap(props: Props): number {
  return props.number('gap') ?? DEFAULT_GAP;
}

export function readSpacing(props: Props, offered: number | null, defaultPadding = 0): Spacing {
  const padding = clampPadding(props.number('padding') ?? defaultPadding, offered);
  return { padding, gap: readGap(props), inner: offered === null ? null : offered - 2 * padding };
}

function clampPadding(padding: number, offered: number | null): number {
  if (offered === null) return padding;
  return Math.min(padding, Math.max(0, Math.floor((offered - MIN_CONTENT_WIDTH) / 2)));
}

export function measureAll(children: readonly CanvasNode[], offered: number | null): void {
  for (const child of children) measureCanvasNode(child, offered);
}

/** Lets the narrower children use the width that the widest has set. */
export function remeasureAtWidth(children: readonly CanvasNode[], width: number): void {
  const narrower = children.filter(
    (child) => fixedContainerWidth(child) === undefined && child._w < width - 0.5,
  );
  measureAll(narrower, width);
}

/** Only the box grows: the content keeps its place at the top. */
export function stretchRowHeight(node: CanvasNode, rowHeight: number): void {
  if (STRETCHABLE_PRIMITIVES.has(node.type)) node._h = Math.max(node._h, rowHeight);
}

export function widest(children: readonly CanvasNode[]): number {
  return largest(children.map(({ _w }) => _w));
}

export function tallest(children: readonly CanvasNode[]): number {
  return largest(children.map(({ _h }) => _h));
}

export function columnHeight(children: readonly CanvasNode[], gap: number): number {
  return spanWithGaps(
    children.map(({ _h }) => _h),
    gap,
  );
}

interface Column {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly gap: number;
  readonly align?: string;
}

/** The children one below the other. */
export function placeColumn(
  children: readonly CanvasNode[],
  { x, y, width, gap, align = 'stretch' }: Column,
): ElementRecord[] {
  return lineUp(children, ({ _h }) => _h, y, gap).flatMap(([child, top]) =>
    align === 'stretch'
      ? placeCanvasNode(child, x, top, width)
      : placeCanvasNode(child, x + alignWithin(width - child._w, align), top),
  );
}

/** How much of the free room lies before something that is aligned this way. */
export function alignWithin(free: number, align: string): number {
  if (align === 'center') return free / 2;
  return align === 'end' ? free : 0;
}
