import { descendants, type XmlNode } from '../../../utils/xml';

/** What a diagram (SmartArt) says, in the order in which it was entered. */
export function diagramWords(data: XmlNode | null): string[] {
  const paragraphs = descendants(data, 'pt').flatMap((point) => descendants(point, 'p'));
  return paragraphs
    .map((paragraph) => descendants(paragraph, 't').map(({ textContent }) => textContent))
    .map((runs) => runs.join('').trim())
    .filter(Boolean);
}
