/*
 * Reads loosely written text as a link. It is first stripped of its wrapping and unseen
 * characters; stored files and anchors are then answered directly. Anything else gets a scheme if
 * it looks like a mail address or host, has to pass the list of allowed schemes, and is written
 * out by the URL parser. Relative paths skip that parser and come back unencoded.
 */
import { isDisguised, trimUnseen } from '../../../common/markdown/addressEdges';
import { isStoredFilePath } from '../../../common/markdown/storedFiles';

const INVISIBLE = /[\u200b-\u200d\ufeff]/g;
const WRAPPED = /^(?:<(.*)>|\u201c(.*)\u201d)$/s;
/**
 * At least two characters, the first a letter, none of them Han: the 5 of 1.5 is no host ending.
 */
const HOST_END = String.raw`(?!\p{Script=Han})\p{L}(?:(?!\p{Script=Han})[\p{L}\p{N}-])+`;
/** In Chinese any sentence behind a full stop would look like a host, as in "1.明天去买菜". */
const CHINESE_HOST_END = '中国|中國|公司|网络|網絡|网址|香港';
const HOST = new RegExp(
  String.raw`^(?:localhost|(?:[\p{L}\p{N}-]+\.)+(?:${HOST_END}|${CHINESE_HOST_END}))(?::\d+)?(?=[/?#]|$)`,
  'iu',
);
const SCHEME = /^[a-z][a-z\d+.-]*:/i;
const ALLOWED_SCHEME = /^(?:https?|mailto|tel|file|app):/i;

interface LinkOptions {
  /** Lets anchors and paths without a scheme through. */
  readonly allowRelative?: boolean;
}

/** The address that somebody means who typed, pasted or clicked this, or "" when it can't be a link. */
export function normalizeLinkHref(value: unknown, { allowRelative = false }: LinkOptions = {}): string {
  const given = unwrap(String(value ?? ''));
  const text = given.replace(INVISIBLE, '');
  if (text === '' || hasControlCharacter(text)) return '';
  if (isStoredFilePath(text) && !text.startsWith('/')) return `app://${text}`;
  if (text.startsWith('#')) return allowRelative ? text : '';

  // Has to come before the test for a scheme, since localhost:8080/a would read as scheme
  // localhost.
  const address = addScheme(text);
  if (!SCHEME.test(address)) return allowRelative && !/[<>\s]/.test(address) ? address : '';
  // Looks at given, because text has already lost the zero-width characters by which a disguised
  // host is told.
  return ALLOWED_SCHEME.test(address) && !isDisguised(given) ? parseAddress(address) : '';
}

function unwrap(text: string): string {
  const trimmed = trimUnseen(text);
  const [, bracketed, quoted] = WRAPPED.exec(trimmed) ?? [];
  return trimUnseen(bracketed ?? quoted ?? trimmed);
}

function hasControlCharacter(text: string): boolean {
  return [...text].some((character) => character < ' ' || character === '\u007f');
}

function addScheme(text: string): string {
  if (text.startsWith('//')) return `https:${text}`;
  if (isEmailAddress(text)) return `mailto:${text}`;
  return HOST.test(text) ? `https://${text}` : text;
}

function isEmailAddress(text: string): boolean {
  const [name, host, ...others] = text.split('@');
  return Boolean(name && host?.includes('.')) && others.length === 0 && !/[\s/:?#]/.test(text);
}

function parseAddress(address: string): string {
  if (!URL.canParse(address)) return '';
  const url = new URL(address);
  // A bare mailto: can be parsed, so its missing address shows only in the empty pathname.
  const isEmpty = /^https?:$/.test(url.protocol) ? !url.host : url.protocol === 'mailto:' && !url.pathname;
  return isEmpty ? '' : url.href;
}
