/*
 * Writes the element tree of a formula as a line of plain text. `lineOf` calls itself for the
 * children and joins their lines as the element's name demands, and `group` puts brackets around
 * operands that would otherwise run into their neighbours. Fractions are separated last, on the
 * finished line.
 */
import { separateFractions, writeFraction } from '../../../../common/markdown/fractions';
import { attr, descendants, elementChildren, localName, type XmlElement } from '../../../utils/xml';

/**
 * A number or a single character: `12.5` and `x` stay bare, `2a` becomes `(2a)`. Empty text
 * doesn't match, so it becomes `()`.
 */
const SIMPLE = /^(?:[\d.,]+|.)$/su;

/** A formula of an Office file in one line, much as Word lets one type it: `x=(-b±√(b^2-4ac))/2a`. */
export function formulaText(element: XmlElement): string {
  return separateFractions(lineOf(element));
}

function lineOf(element: XmlElement): string {
  const children = elementChildren(element);
  const parts = (name: string) => children.filter((child) => localName(child) === name).map(lineOf);
  const part = (name: string) => parts(name).join('');
  // A missing or empty script leaves out its mark, too: with `i` below and nothing above, this
  // gives `_i`.
  const scripts = () =>
    [
      ['_', part('sub')],
      ['^', part('sup')],
    ]
      .map(([mark, text]) => text && `${mark}${group(text)}`)
      .join('');
  const sign = (name: string, usual: string) => attr(descendants(element, name)[0], 'val') ?? usual;

  switch (localName(element)) {
    case 't':
      return element.textContent ?? '';
    case 'f':
      return writeFraction(group(part('num')), group(part('den')));
    case 'sSup':
    case 'sSub':
    case 'sSubSup':
      return part('e') + scripts();
    case 'nary':
      return `${sign('chr', '∫')}${scripts()} ${part('e')}`;
    case 'rad':
      return `${part('deg')}√${group(part('e'))}`;
    case 'd':
      return sign('begChr', '(') + parts('e').join(sign('sepChr', '|')) + sign('endChr', ')');
    case 'func':
      return `${part('fName')} ${part('e')}`;
    case 'limLow':
      return `${part('e')}_${group(part('lim'))}`;
    case 'limUpp':
      return `${part('e')}^${group(part('lim'))}`;
    case 'eqArr':
      return parts('e').join('; ');
    case 'm':
      return parts('mr').join('; ');
    case 'mr':
      return parts('e').join(', ');
    default:
      // Runs and other wrappers add nothing of their own but pass on the text inside them.
      return children.map(lineOf).join('');
  }
}

function group(text: string): string {
  return SIMPLE.test(text) ? text : `(${text})`;
}
