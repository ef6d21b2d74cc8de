import { attr, descendants, elementChildren, localName, type XmlElement } from '../../../utils/xml';

const OPERATORS = new Map(
  Object.entries({
    '∑': 'sum',
    '∏': 'prod',
    '∫': 'int',
    '∬': 'iint',
    '∭': 'iiint',
    '∮': 'oint',
    '⋃': 'bigcup',
    '⋂': 'bigcap',
  }),
);
const ACCENTS = new Map(
  Object.entries({
    '\u0300': 'grave',
    '\u0301': 'acute',
    '\u0302': 'hat',
    '\u0303': 'tilde',
    '\u0304': 'bar',
    '\u0305': 'overline',
    '\u00af': 'bar',
    '\u203e': 'bar',
    '\u0306': 'breve',
    '\u0307': 'dot',
    '\u0308': 'ddot',
    '\u030c': 'check',
    '\u20d6': 'overleftarrow',
    '\u20d7': 'vec',
    '\u20db': 'dddot',
    '\u20e1': 'overleftrightarrow',
  }),
);
/** They grow with what is written above or below them, such as the conditions of a reaction. */
const ARROWS = new Map(
  Object.entries({
    '→': 'xrightarrow',
    '←': 'xleftarrow',
    '↔': 'xleftrightarrow',
    '⇒': 'xRightarrow',
    '⇐': 'xLeftarrow',
    '⇔': 'xLeftrightarrow',
    '⇌': 'xrightleftharpoons',
  }),
);
const BRACES = new Map(Object.entries({ '⏞': 'overbrace', '⏟': 'underbrace', '⏜': 'overparen' }));
/** What has its limits above and below it by itself. */
const OPERATOR = /^\\(?:[a-z]+ $|(?:over|under)brace)/;
const FUNCTION =
  /^(?:arc)?(?:sin|cos|tan|cot)h?$|^(?:lim|ln|log|lg|exp|max|min|sup|inf|det|gcd|dim|ker|arg|sec|csc)$/;
/** Beside others, these would begin a tag, a link or another formula where the text isn't read as a formula. */
const UNSAFE = new Map(
  Object.entries({
    '<': '\\lt ',
    '>': '\\gt ',
    '`': '\\text{\u2018}',
    '\\': '\\backslash ',
    '~': '\\sim ',
    // It would part the cells of a table.
    '|': '\\vert ',
  }),
);
/** As delimiters, TeX knows these by their names only. */
const BRACKETS = new Map(
  Object.entries({
    '|': '\\vert ',
    '\u2016': '\\Vert ',
    '\u2329': '\\langle ',
    '\u232a': '\\rangle ',
    '\u3008': '\\langle ',
    '\u3009': '\\rangle ',
  }),
);

/** A formula of an Office file in TeX. */
export function formulaTex(element: XmlElement): string {
  return texOf(element)
    .replace(/\s+/g, ' ')
    .replace(/\](?=\()|\[(?=\[)/g, '$& ')
    .trim();
}

function texOf(element: XmlElement): string {
  const children = elementChildren(element);
  const parts = (name: string) => children.filter((child) => localName(child) === name).map(texOf);
  const part = (name: string) => `{${parts(name).join('')}}`;
  const script = (mark: string, name: string) => (part(name) === '{}' ? '' : mark + part(name));
  const [looks] = children.filter((child) => localName(child).endsWith('Pr'));
  const sign = (name: string, usual: string) => attr(descendants(looks, name)[0], 'val') ?? usual;

  switch (localName(element)) {
    case 't':
      return textOf(element.textContent ?? '');
    case 'f': {
      const isStack = sign('type', 'bar') === 'noBar';
      return `${isStack ? '\\genfrac{}{}{0pt}{}' : '\\frac'}${part('num')}${part('den')}`;
    }
    case 'sSup':
    case 'sSub':
    case 'sSubSup':
      return part('e').replace(/^\{(.)\}$/su, '$1') + script('_', 'sub') + script('^', 'sup');
    case 'sPre':
      return `{}${script('_', 'sub')}${script('^', 'sup')}${part('e')}`;
    case 'nary': {
      const operator = sign('chr', '∫');
      const name = OPERATORS.get(operator);
      return `${name ? `\\${name}` : operator}${script('_', 'sub')}${script('^', 'sup')}${part('e')}`;
    }
    case 'rad':
      return `\\sqrt${part('deg') === '{}' ? '' : `[${part('deg')}]`}${part('e')}`;
    case 'd': {
      const inner = parts('e').join(`\\middle${bracket(sign('sepChr', '|'))}`);
      return `\\left${bracket(sign('begChr', '('))}${inner}\\right${bracket(sign('endChr', ')'))}`;
    }
    case 'func':
      return `${parts('fName').join('')}${part('e')}`;
    case 'limLow':
    case 'limUpp': {
      const isBelow = localName(element) === 'limLow';
      const base = parts('e').join('');
      if (OPERATOR.test(base)) return base + script(isBelow ? '_' : '^', 'lim');
      return `\\${isBelow ? 'underset' : 'overset'}${part('lim')}${part('e')}`;
    }
    case 'groupChr':
      return writeGroup(sign('chr', '⏟'), sign('pos', 'bot') === 'top', part('e'));
    case 'borderBox':
      return `\\boxed${part('e')}`;
    case 'acc':
      return `\\${ACCENTS.get(sign('chr', '\u0302')) ?? 'hat'}${part('e')}`;
    case 'bar':
      return `\\${sign('pos', 'bot') === 'top' ? 'overline' : 'underline'}${part('e')}`;
    case 'eqArr': {
      const lines = parts('e').map(withoutAlignment);
      // The sign moves the number of the formula to the margin: `E=mc^2#(1)`.
      const numbered =
        sign('maxDist', '0') === '0' ? lines : lines.map((line) => line.replace('\\#', '\\qquad '));
      return `\\begin{array}{l}${numbered.join('\\\\')}\\end{array}`;
    }
    case 'm':
      return `\\begin{matrix}${parts('mr').join('\\\\')}\\end{matrix}`;
    case 'mr':
      return parts('e').join('&');
    default:
      return children.map(texOf).join('');
  }
}

/** A sign that reaches over or under all of a part. */
function writeGroup(sign: string, isAbove: boolean, content: string): string {
  const [arrow, brace] = [ARROWS.get(sign), BRACES.get(sign)];
  if (arrow) return isAbove ? `\\${arrow}[${content}]{}` : `\\${arrow}${content}`;
  return brace ? `\\${brace}${content}` : `\\${isAbove ? 'overset' : 'underset'}{${sign}}${content}`;
}

export function textOf(text: string): string {
  if (FUNCTION.test(text.trim())) return `\\${text.trim()} `;
  return (
    text
      // TeX passes over the usual ones, and two numbers would become one.
      .replace(/(?<=[\p{L}\p{N}%])[ \xa0]+(?=[\p{L}\p{N}])/gu, '\u2002')
      .replace(/[\\<>`~|]/g, (letter) => UNSAFE.get(letter) ?? '')
      .replace(/[#$%&_^{}]/g, '\\$&')
      .replace(/[\u3000-\u9fff\uff00-\uffef]+/g, '\\text{$&}')
      .replace(/[\u2001\u2003]/g, '\\quad ')
      .replace(/[\u2000-\u200a]/g, '\\;')
  );
}

/** Word aligns the lines at these signs, and doesn't show them. Behind the end of a matrix's row, one parts its cells. */
function withoutAlignment(line: string): string {
  return line.replace(/(?<!\\)\\&/g, ' ');
}

export function bracket(sign: string): string {
  return /[{}]/.test(sign) ? `\\${sign}` : (BRACKETS.get(sign) ?? (sign || '.'));
}
