import { Props } from './Props';

/** The root node of a document: the container that its `layout` describes, or itself if it is a node. */
export function normalizeCanvasRoot(canvas: unknown): unknown {
  const { type: ownType, layout, children } = new Props(canvas).values;
  if (ownType || !Array.isArray(children)) return canvas;

  const { type, props, ...loose } = new Props(layout).values;
  const merged = { ...loose, ...new Props(props).values };
  return {
    type: type || 'stack.v',
    props: { ...merged, gap: merged.gap ?? 32, padding: merged.padding ?? 0 },
    children,
  };
}
