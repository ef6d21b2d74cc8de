// The script of the frame that `openConverterFrame` makes. `document` is that frame's own.
import { parseMermaidToExcalidraw } from '@excalidraw/mermaid-to-excalidraw';

const CONTAINER_ID = /^(mermaid-to-excalidraw-\d+)-container$/;
const SHAPE_TAG = /<(?:g|path|rect|circle|ellipse|polygon|polyline|line|text|foreignObject)\s[^>]*>/g;

document.body.appendChild = <Child extends Node>(child: Child): Child => {
  if (child instanceof Element) adaptMarkup(child);
  document.body.append(child);
  return child;
};

window.convertMermaid = (source) =>
  parseMermaidToExcalidraw(withRoomyCircles(source), { themeVariables: { fontSize: '16px' } });

/** Of a circle the words can use only the middle. Drawn tightly around two letters, it would break them into lines. */
function withRoomyCircles(source: string): string {
  if (!source.includes('((')) return source;
  // Settings and remarks may stand before the chart.
  return source.replace(/^(?=[^\S\n]*(?:graph|flowchart)\b)/m, '%%{init: {"flowchart": {"padding": 30}}}%% ');
}

/**
 * The renderer puts the diagram's id before that of each node, and the converter looks nodes up without it. It would find
 * none, and silently make a picture of class, state and ER diagrams and of subgraphs.
 */
function adaptMarkup(container: Element): void {
  const diagramId = CONTAINER_ID.exec(container.id)?.[1];
  if (!diagramId) return;
  Object.defineProperty(container, 'innerHTML', {
    get: () => Reflect.get(Element.prototype, 'innerHTML', container),
    set: (markup: string) => {
      const named = nameConditions(stripContainerIdPrefix(markup, diagramId));
      return Reflect.set(Element.prototype, 'innerHTML', joinNumbers(hideInvisibleLinks(named)), container);
    },
  });
}

/** The converter reads the condition of a frame, but not those of its "else" and "and", which have a class of their own. */
function nameConditions(markup: string): string {
  return markup.replace(/(<text\s[^>]*\bclass=["'])sectionTitle(?=["'])/g, '$1loopText');
}

/** The number of a message is looked for right behind its line. The renderer puts the circle around it between them. */
function joinNumbers(markup: string): string {
  return markup.replace(/<line\s[^>]*sequencenumber\)[^>]*><\/line>/g, '');
}

/** The converter would draw a "~~~", which only puts its nodes in order, as a line. It skips links that it can't find. */
function hideInvisibleLinks(markup: string): string {
  return markup.replace(/<path\s[^>]*\bedge-thickness-invisible\b[^>]*?(?=\/?>)/g, '<path');
}

function stripContainerIdPrefix(markup: string, diagramId: string): string {
  const prefix = new RegExp(`(\\sid=["'])${diagramId}-(?!drop-shadow|gradient)`);
  return markup.replace(SHAPE_TAG, (tag) => tag.replace(prefix, '$1'));
}
