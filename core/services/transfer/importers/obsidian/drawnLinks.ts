import { fieldsOf } from '../../../../../common/isRecord';
import { parseNoteAddress, writeNoteAddress } from '../../../../../common/markdown/noteAddresses';
import type { WhiteboardElement } from '../../../../../common/types/notes/whiteboard';

interface Finder {
  /** Both answer the id of a note. */
  readonly byFile: (name: string) => Promise<string | undefined>;
  readonly byTitle: (title: string) => Promise<string | undefined>;
}

/** Lets what is drawn lead to the notes of the vault. Older exports don't name their files, but a card says the title. */
export async function leadToNotes(
  elements: readonly WhiteboardElement[],
  { byFile, byTitle }: Finder,
): Promise<readonly WhiteboardElement[]> {
  const lead = async (element: WhiteboardElement) => {
    const address = parseNoteAddress(element.link);
    if (!address) return element;
    const { file, ...customData } = fieldsOf(element.customData);
    const title = customData.reference ? readCardTitle(element, elements) : '';
    const reference = (typeof file === 'string' && (await byFile(file))) || (title && (await byTitle(title)));
    if (!reference) return file === undefined ? element : { ...element, customData };
    const link = writeNoteAddress({ ...address, reference });
    return {
      ...element,
      link,
      customData: { ...customData, ...(customData.reference ? { reference } : {}) },
    };
  };
  return Promise.all(elements.map(lead));
}

/** It stands on up to two lines, which were broken at any letter, and ends in "…" when it was longer. */
function readCardTitle({ id }: WhiteboardElement, elements: readonly WhiteboardElement[]): string {
  const label = elements.find(({ type, containerId }) => type === 'text' && containerId === id);
  const [, title = ''] = /^(.+(?:\n.+)?)\n\n/.exec(String(label?.originalText ?? label?.text ?? '')) ?? [];
  return title.replace('\n', '');
}
