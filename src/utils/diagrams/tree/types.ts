import type { TonePair } from '../elements/designTokens';
import type { ElementRecord, Point, Size } from '../elements/types';
import type { Props } from './Props';

/** A checked node of a described canvas. It belongs to one render, which records its layout on it. */
export interface CanvasNode extends CanvasLayout {
  readonly type: string;
  readonly id?: string;
  readonly props: Props;
  readonly children: readonly CanvasNode[];
  /** The primitive of its type. */
  readonly measure: Primitive;
}

interface CanvasLayout {
  /** The measured size. A row may raise the height. */
  _w: number;
  _h: number;
  /** From the latest measuring. */
  _place?: Measured['place'];
  _x?: number;
  _y?: number;
  /** The width at which it is drawn, which the parent decides. */
  _wp?: number;
  /** What connectors bind to. */
  _el?: ElementRecord;
}

/** Measures a node. `offered` is null where the parent sets no limit. Errors are for the assistant. */
export type Primitive = (node: CanvasNode, offered: number | null) => Measured;

export interface Measured {
  readonly w: number;
  readonly h: number;
  /** Draws what was measured, from the bottom up. It never measures again. */
  place(frame: Frame): readonly Drawn[];
}

export type Frame = Point & Size;

/** A part that a node does not have leaves an empty entry. */
export type Drawn = ElementRecord | undefined;

export interface CanvasConnector {
  readonly from: string;
  readonly to: string;
  readonly label?: string;
  readonly dashed?: boolean;
  readonly tone?: TonePair;
  readonly curve?: boolean;
  /** The way that a graph's layout has found for it. */
  readonly route?: readonly Point[];
}
