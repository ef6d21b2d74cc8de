import type { WhiteboardImage } from '../../../../common/types/notes/whiteboard';

// Aliases, not interfaces: only an alias fits where a scene's open `WhiteboardElement` is asked for.

export type Point = { readonly x: number; readonly y: number };
export type Size = { readonly width: number; readonly height: number };
/** A point of a line or an arrow, relative to the element's `x` and `y`. */
export type Offset = readonly [x: number, y: number];

/** Type 2 bends a line; type 3 rounds corners, by `value` pixels or to suit the size. */
export type Roundness = { readonly type: 2 } | { readonly type: 3; readonly value?: number } | null;
export type BoundElement = { readonly id: string; readonly type: 'arrow' | 'text' };
export type Binding = { readonly elementId: string; readonly focus: number; readonly gap: number };
export type TextAlign = 'left' | 'center' | 'right';

/** What produced an element, and what it takes to draw it again. */
export type ElementCustomData =
  | { readonly kind: 'svg-image'; readonly svgSource: string; readonly generatedBy: string }
  | { readonly kind: 'mermaid-native'; readonly tier: 1 | 3 }
  | { readonly kind: 'mermaid-image'; readonly tier: 3; readonly mermaidSource: string }
  | { readonly kind: 'note-reference'; readonly reference: string }
  | { readonly language: string };

export type BaseElement<Type extends string = string> = Point &
  Size & {
    readonly id: string;
    readonly type: Type;
    readonly angle: number;
    readonly strokeColor: string;
    readonly backgroundColor: string;
    readonly fillStyle: 'solid';
    readonly strokeWidth: number;
    readonly strokeStyle: 'solid' | 'dashed';
    readonly roughness: number;
    readonly opacity: number;
    readonly groupIds: readonly string[];
    readonly frameId: string | null;
    readonly roundness: Roundness;
    readonly seed: number;
    readonly version: number;
    readonly versionNonce: number;
    readonly isDeleted: boolean;
    readonly boundElements: readonly BoundElement[] | null;
    /** Milliseconds since the epoch. */
    readonly updated: number;
    readonly link: string | null;
    readonly locked: boolean;
    readonly customData?: ElementCustomData;
  };

export type ShapeType = 'rectangle' | 'ellipse' | 'diamond';
export type ShapeElement = BaseElement<ShapeType>;

export type TextElement = BaseElement<'text'> & {
  readonly text: string;
  readonly originalText: string;
  readonly fontSize: number;
  /** 1: hand-drawn; 2: plain; 3: code. */
  readonly fontFamily: number;
  readonly textAlign: TextAlign;
  readonly verticalAlign: 'top' | 'middle';
  readonly baseline: number;
  readonly containerId: string | null;
  readonly lineHeight: number;
  readonly autoResize?: boolean;
};

export type LinearElement = BaseElement<'line' | 'arrow'> & {
  readonly points: readonly Offset[];
  readonly lastCommittedPoint: null;
  readonly startBinding: Binding | null;
  readonly endBinding: Binding | null;
  readonly startArrowhead: string | null;
  readonly endArrowhead: string | null;
  /** A closed line that is filled. */
  readonly polygon?: boolean;
};

export type ImageElement = BaseElement<'image'> & {
  readonly status: 'saved';
  readonly fileId: string;
  readonly scale: readonly [x: number, y: number];
  readonly crop?: null;
};

/** An element as this program makes it. One that was read from a scene is a `WhiteboardElement`. */
export type ElementRecord = ShapeElement | TextElement | LinearElement | ImageElement;

export type ImageFileEntry = WhiteboardImage;
/** By file id. */
export type ImageFiles = Readonly<Record<string, ImageFileEntry>>;

/** Where new content begins on a whiteboard. */
export type ContentOffset = { readonly offsetX: number; readonly offsetY: number };
