import { hideCodeAndMath } from '../../../common/markdown/hideCodeAndMath';
import { parseBlocks } from '../../markdown/parseBlocks';
import { insertAt, type Place } from '../../markdown/paste/place';

/** Nobody writes it. */
const WORD = '\uf8ff';

/** Whether a text that is put there shows as it stands. Of code or a formula that was just begun, the end is yet to come. */
export function isInCodeOrMath(text: string, place: Place): boolean {
  const [, signs = '', lineBreak = ''] = /([`$]+)(\n?)$/.exec(text.slice(0, place.start)) ?? [];
  const endings = signs ? ['', lineBreak + signs] : [''];
  return endings.some((ending) => isHidden(insertAt(place, text, WORD + ending)));
}

function isHidden(text: string): boolean {
  const hide = () => '';
  return !hideCodeAndMath(text, { hideSpan: hide, hideBlock: hide }, parseBlocks).includes(WORD);
}
