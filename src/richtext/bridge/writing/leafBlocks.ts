import type { Node } from '@tiptap/pm/model';
import { fenceCode } from '../../../../common/markdown/fenceCode';
import { todoReferenceMarkdown } from '../../../../common/markdown/todoReferences';
import { textAttribute } from '../../schema/attributes';
import { embedLabel } from '../../schema/embeds';
import { taskItemText } from '../../schema/taskItem';
import type { References } from '../reading/parser';
import { ESCAPES, escapeText } from './escapes';
import { writeImageTarget, writeLinkTarget, writeReference } from './targets';

const ALL_ESCAPES = new Set(ESCAPES);

export function writeImage(image: Node, references: References): string {
  const { title, reference, href, linkTitle, linkReference } = image.attrs;
  const alt = writeLabel(textAttribute(image, 'alt'));
  const source = { address: textAttribute(image, 'src'), title, reference };
  // An empty string is a valid answer here, hence `??`: with alt `logo`, reference `[logo]` and a
  // definition that still matches, writeReference returns `''` and `![logo]` is complete.
  const written = `![${alt}]${writeReference(alt, source, references) ?? writeImageTarget(source)}`;
  if (typeof href !== 'string') return written;
  const link = { address: href, title: linkTitle, reference: linkReference };
  return `[${written}]${writeReference(written, link, references) ?? writeLinkTarget(link)}`;
}

export function writeEmbed(embed: Node): string {
  const kind = embed.type.name.replace('Embed', '').replace('todoList', 'todo-list');
  return `[${writeLabel(embedLabel(embed))}](app://${kind}/${encodeReference(textAttribute(embed, 'reference'))})`;
}

export function writeTodoLink(item: Node): string {
  return todoReferenceMarkdown(taskItemText(item), textAttribute(item, 'todoRef'));
}

export function writeCodeBlock(block: Node): string {
  const info = `${textAttribute(block, 'language')} ${textAttribute(block, 'meta')}`.trim();
  return fenceCode(block.textContent, info);
}

export function writeBlockMath(block: Node): string {
  const latex = textAttribute(block, 'latex').trim();
  if (!latex) return '';
  // A `$$` that ends a line of the formula would close the block early, so the other pair of
  // delimiters is taken then.
  return /\$\$[ \t]*$/m.test(latex) ? `\\[\n${latex}\n\\]` : `$$\n${latex}\n$$`;
}

export function writeLabel(text: string): string {
  const line = text.replace(/\s*[\r\n]\s*/g, ' ');
  // An address whose sole escape is the one before `://` comes back plain; one that also holds a
  // `*` keeps both backslashes.
  const escaped = escapeText(line, ALL_ESCAPES);
  // An address is broken up only to let the backslashes in it count.
  return escaped.replaceAll('\\://', '://') === line ? line : escaped;
}

/** Markdown would end the link at a parenthesis, which URI encoding leaves as it is. */
function encodeReference(reference: string): string {
  return encodeURIComponent(reference).replaceAll('(', '%28').replaceAll(')', '%29');
}
