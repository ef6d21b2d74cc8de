/*
 * Reads a whiteboard's scene and gives one line for each text, then one line with the relations.
 * Elements are looked up by id, first from an arrow to what it joins, then from a shape to its
 * label.
 */
import { isRecord } from '../../../../common/isRecord';
import { writtenText } from '../../../../common/writtenText';
import { sceneElements } from '../../../utils/sceneElements';

type Element = Readonly<Record<string, unknown>>;

/** The texts on a whiteboard, and which of them its arrows join. Empty when it has none. */
export function extractWhiteboardKnowledge(content: string): string {
  const elements = recordsOf(sceneElements(content)).filter(({ isDeleted }) => !isDeleted);
  // Deleted elements are already out, so an arrow to one finds no name and its relation is
  // dropped.
  const byId = new Map(elements.map((element) => [element.id, element]));

  const nameOf = (binding: unknown): string | undefined => {
    const element = isRecord(binding) ? byId.get(binding.elementId) : undefined;
    const labels = recordsOf(element?.boundElements).filter(({ type }) => type === 'text');
    // The element's own text comes first, then the first label that isn't empty.
    return [element, ...labels.map(({ id }) => byId.get(id))].map(textOf).find(Boolean);
  };
  const relations = elements
    .filter(({ type }) => type === 'arrow' || type === 'line')
    .map(({ startBinding, endBinding }) => [nameOf(startBinding), nameOf(endBinding)])
    .filter((ends) => ends.every(Boolean))
    .map((ends) => ends.join(' → '));

  // Labels are elements too, so the texts inside shapes are found here without going through the
  // shapes.
  const lines = elements.map(textOf).filter(Boolean);
  if (relations.length > 0) lines.push(`关系: ${relations.join('; ')}`);
  return lines.join('\n');
}

/**
 * Anything but a list counts as empty, and entries such as null are left out.
 */
function recordsOf(list: unknown): Element[] {
  return Array.isArray(list) ? list.filter(isRecord) : [];
}

function textOf(element: Element | undefined): string {
  return element?.type === 'text' ? writtenText(element).trim() : '';
}
