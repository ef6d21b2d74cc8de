import type { parseMermaidToExcalidraw } from '@excalidraw/mermaid-to-excalidraw';

type Converted = Awaited<ReturnType<typeof parseMermaidToExcalidraw>>;

const CONTAINER_ID = /^(mermaid-to-excalidraw-\d+)-container$/;
const SHAPE_TAG = /<(?:g|path|rect|circle|ellipse|polygon|polyline|line|text|foreignObject)\s[^>]*>/g;

let lastRun: Promise<unknown> = Promise.resolve();

/** One run at a time, because each watches the whole page for the converter's container. */
export function runMermaidConverter(source: string): Promise<Converted> {
  const run = lastRun.then(() => convert(source));
  lastRun = run.catch(() => undefined); // Its caller hears of it.
  return run;
}

async function convert(source: string): Promise<Converted> {
  const converter = await import('@excalidraw/mermaid-to-excalidraw');
  const { body } = document;
  body.appendChild = <Child extends Node>(child: Child): Child => {
    if (child instanceof Element) keepNodeIdsPlain(child);
    body.append(child);
    return child;
  };
  try {
    return await converter.parseMermaidToExcalidraw(source, { themeVariables: { fontSize: '16px' } });
  } finally {
    Reflect.deleteProperty(body, 'appendChild');
  }
}

/**
 * The renderer puts the diagram's id before that of each node, and the converter looks nodes up without it. It would find
 * none, and silently make a picture of class, state and ER diagrams and of subgraphs.
 */
function keepNodeIdsPlain(container: Element): void {
  const diagramId = CONTAINER_ID.exec(container.id)?.[1];
  if (!diagramId) return;
  Object.defineProperty(container, 'innerHTML', {
    get: () => Reflect.get(Element.prototype, 'innerHTML', container),
    set: (markup: string) =>
      Reflect.set(Element.prototype, 'innerHTML', stripContainerIdPrefix(markup, diagramId), container),
  });
}

function stripContainerIdPrefix(markup: string, diagramId: string): string {
  const prefix = new RegExp(`(\\sid=["'])${diagramId}-(?!drop-shadow|gradient)`);
  return markup.replace(SHAPE_TAG, (tag) => tag.replace(prefix, '$1'));
}
