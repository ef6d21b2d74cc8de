import { isRecord } from '../../../common/isRecord';
import type { WhiteboardElement } from '../../../common/types/notes/whiteboard';

/** A picture that can be drawn again from the code that it carries. */
export interface SourceImage {
  readonly kind: 'mermaid' | 'svg';
  readonly id: string;
  readonly source: string;
}

/** The selected element, if it is the only one and such a picture. */
export function findEditableSourceImage(
  elements: readonly WhiteboardElement[],
  { selectedElementIds }: { readonly selectedElementIds: Readonly<Record<string, boolean>> },
): SourceImage | undefined {
  const [id, ...others] = Object.keys(selectedElementIds);
  const element = others.length === 0 ? elements.find((candidate) => candidate.id === id) : undefined;
  if (element?.type !== 'image' || element.isDeleted || !isRecord(element.customData)) return undefined;

  const { kind, mermaidSource, svgSource } = element.customData;
  const source = kind === 'mermaid-image' ? mermaidSource : kind === 'svg-image' && svgSource;
  if (typeof source !== 'string' || source === '') return undefined;
  return { kind: kind === 'svg-image' ? 'svg' : 'mermaid', id: element.id, source };
}
