import MarkdownIt from 'markdown-it';
import { isRecord } from '../../../../common/isRecord';
import { createLinkTargets } from '../../../markdown/linkTargets';
import { angleBracketUrl } from '../../../utils/links/linkTargets';
import type { References } from '../reading/parser';

interface Target {
  readonly address: string;
  readonly title: string | null;
  /** How the note named a definition: `][label]` behind a text of its own, else `[label]` or `[label][]`. */
  readonly reference?: string | null;
}

export const { isValid: isShownAsLink } = createLinkTargets();
const { normalizeReference } = new MarkdownIt().utils;
const NEEDS_BRACKETS = /[\s<>\p{Cc}]/u;
const PAIRED_PARENTHESES = /^[^()]*(?:\([^()]*\)[^()]*)*$/;

/**
 * What follows the text of a link. The preview shows a link that leads nowhere here (`#top`, `LICENSE`) as its source, and
 * would take such a target in angle brackets for a tag.
 */
export function writeLinkTarget({ address, title }: Target): string {
  if (isShownAsLink(address)) return enclose(angleBracketUrl(address), title);
  return enclose(writeBare(address, title, !PAIRED_PARENTHESES.test(address)), title);
}

export function writeImageTarget({ address, title }: Target): string {
  return enclose(writeBare(address, title, true), title);
}

/** What follows the written text of a link or picture by label. Nothing once that label no longer leads to its target. */
export function writeReference(text: string, target: Target, references: References): string | undefined {
  const [, isBehindText, label = '', emptyPair = ''] =
    /^(\])?\[(.+?)\](\[\])?$/.exec(target.reference ?? '') ?? [];
  const defined = references[normalizeReference(label)];
  if (!isRecord(defined) || defined.href !== target.address || defined.title !== (target.title ?? ''))
    return undefined;
  return !isBehindText && text === label ? emptyPair : `[${label}]`;
}

export function escapeEntities(text: string): string {
  return text.replace(/&(?=#?[a-z\d]+;)/gi, '&amp;');
}

function writeBare(address: string, title: string | null, escapesParentheses: boolean): string {
  const escaped = address.replace(/\\(?![\p{L}\p{N}])/gu, '\\\\');
  if (!NEEDS_BRACKETS.test(address) && (address || !title)) {
    return escapesParentheses ? escaped.replace(/[()]/g, '\\$&') : escaped;
  }
  return angleBracketUrl(address);
}

function enclose(target: string, title: string | null): string {
  const quoted = escapeEntities(title ?? '')
    .replace(/["\\]/g, '\\$&')
    .replaceAll('\n', '&#10;');
  return `(${escapeEntities(target)}${quoted && ` "${quoted}"`})`;
}
