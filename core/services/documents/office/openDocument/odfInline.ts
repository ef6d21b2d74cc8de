import { attr, descendants, isXmlElement, localName, type XmlNode } from '../../../../utils/xml';
import { holdLink } from '../../textUtils';

/** A few bytes could otherwise ask for a gigabyte of spaces. */
const MAX_SPACES = 1000;

/** The text of a paragraph or heading, without comments. */
export function odfInline(element: XmlNode): string {
  return Array.from(element.childNodes, textOf).join('');
}

function textOf(node: XmlNode): string {
  if (node.nodeType === node.TEXT_NODE || node.nodeType === node.CDATA_SECTION_NODE) {
    // Its other blanks and its line ends are elements.
    return (node.nodeValue ?? '').replace(/[ \t\r\n]+/g, ' ');
  }
  // The name and the description of a drawing. The title of the document has the same local name.
  if (!isXmlElement(node) || node.nodeName.startsWith('svg:')) return '';
  switch (localName(node)) {
    case 's':
      return ' '.repeat(Math.min(MAX_SPACES, Math.max(1, Number(attr(node, 'c')) || 1)));
    case 'tab':
      return '    ';
    case 'line-break':
      return '\n';
    case 'a':
      return holdLink(odfInline(node), attr(node, 'href'));
    // The reading above a word, which stands before it.
    case 'ruby-text':
      return node.textContent ? `（${odfInline(node)}）` : '';
    case 'annotation':
      return '';
    // A field of a form.
    case 'fieldmark':
      return /CHECKBOX$/.test(attr(node, 'type') ?? '') ? boxOf(node) : odfInline(node);
    // In a text box or a shape, whose words would run into those around it.
    case 'p':
      return `\n${odfInline(node)}\n`;
    default:
      return odfInline(node);
  }
}

function boxOf(field: XmlNode): string {
  const isTicked = descendants(field, 'param').some(
    (setting) => attr(setting, 'name') === 'Checkbox_Checked' && attr(setting, 'value') === 'true',
  );
  return isTicked ? '☑' : '☐';
}
