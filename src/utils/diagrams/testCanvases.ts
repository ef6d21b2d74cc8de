import type { ElementRecord, TextElement } from './elements/types';
import { measureCanvasNode } from './layout/dispatch';
import { composeCanvasElements } from './render/composeCanvasElements';
import { validateCanvasTree } from './tree/validateCanvasTree';

/** A node as a model would describe it. */
export function node(type: string, props: object = {}, ...children: unknown[]) {
  return { type, props, children };
}

export function measure(described: unknown, offered: number | null = null): [w: number, h: number] {
  const { w, h } = measureCanvasNode(validateCanvasTree(described), offered);
  return [w, h];
}

/** The elements of a canvas that begins at 0, 0. */
export function draw(canvas: unknown): readonly ElementRecord[] {
  return composeCanvasElements(canvas, { offsetX: 0, offsetY: 0 }).elements;
}

/** Where the elements of a type stand, each as x, y, width and height. */
export function frames(elements: readonly ElementRecord[], type = 'rectangle'): number[][] {
  return elements
    .filter((element) => element.type === type)
    .map(({ x, y, width, height }) => [x, y, width, height].map((value) => Math.round(value * 10) / 10));
}

export function texts(elements: readonly ElementRecord[]): TextElement[] {
  return elements.filter((element) => element.type === 'text');
}

export function words(elements: readonly ElementRecord[]): string[] {
  return texts(elements).map(({ text }) => text);
}
