import { escapeInline } from '../../../../common/markdown/plainText';
import { splitLine } from '../splitLine';

/**
 * Words of a page as a note shows them again, such as `2*3*4`. Formulas and wiki links count as such, as in the rich-text
 * editor, and so no other "$" opens anything.
 */
export function escapeWords(text: string): string {
  return splitLine(text)
    .map(({ kind, source }) => {
      const isKept = kind === 'formula' || source.startsWith('[[');
      return isKept ? source : escapeInline(source).replaceAll('\\$', '$');
    })
    .join('');
}
