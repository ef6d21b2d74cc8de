/*
 * Gives two ways to write a mark, as Markdown delimiters and as a pair of HTML tags, and leaves
 * the choice to the caller. A mark with neither a color nor an entry in the table of simple ones
 * gets empty strings, so it can be put around text without a check.
 */
import type { Mark } from '@tiptap/pm/model';
import { resolveHighlightColor } from '../../../../common/markdown/colors';
import { escapeMarkup } from '../../../markdown/escapeMarkup';
import { textAttribute } from '../../schema/attributes';
import { cssColorToHex } from '../cssColorToHex';

type Form = readonly [open: string, close: string];

/** The tag holds anywhere and around anything. The delimiters are what people write. */
interface MarkForms {
  readonly delimiters: Form;
  readonly tag: Form;
}

const SIMPLE: Readonly<Record<string, readonly [delimiter: string, tag: string]>> = {
  bold: ['**', 'strong'],
  italic: ['*', 'em'],
  strike: ['~~', 's'],
  underline: ['++', 'u'],
  highlight: ['==', 'mark'],
};

export function markForms(mark: Mark): MarkForms {
  const { name } = mark.type;
  const color = cssColorToHex(textAttribute(mark, 'color'));

  // Must come before the test for a color, or a colored text would be written as a highlight.
  if (name === 'textColor') return textColorForms(color, textAttribute(mark, 'opener'));
  if (color) return coloredHighlightForms(color);
  const [delimiter, tag] = SIMPLE[name] ?? [];
  if (!delimiter) return { delimiters: ['', ''], tag: ['', ''] };
  return { delimiters: [delimiter, delimiter], tag: [`<${tag}>`, `</${tag}>`] };
}

function textColorForms(color: string, opener: string): MarkForms {
  const tag: Form = [`<span style="color:${escapeMarkup(color)}">`, '</span>'];
  const closer = opener.startsWith('@') ? '}' : /^\{color:/i.test(opener) ? '{/color}' : '{/}';
  return { delimiters: opener ? [opener, closer] : tag, tag };
}

/** The preview goes by the style, the editor by the name. */
function coloredHighlightForms(color: string): MarkForms {
  // A bare word is looked up as a color name; `#ffee00` fails the test for its `#` and goes into
  // the style as it is.
  const background = escapeMarkup(/^\w+$/.test(color) ? resolveHighlightColor(color) : color);
  return {
    delimiters: [`=={${color}}`, '=='],
    tag: [`<mark data-color="${escapeMarkup(color)}" style="background-color:${background}">`, '</mark>'],
  };
}
