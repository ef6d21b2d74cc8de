import { errorMessage } from '../../../common/errorMessage';
import { fieldsOf } from '../../../common/isRecord';
import {
  type WidgetManifest,
  widgetLibraries,
  widgetPermissions,
  widgetSizes,
} from '../../../common/types/widgets/widget';
import { isTooDeep } from '../../utils/isTooDeep';
import { trimmedText } from './trimmedText';

export const SDK_VERSION = 1;
export const SIZES = widgetSizes;
export const LIBS = widgetLibraries;
export const PERMISSIONS = widgetPermissions;
export const MANIFEST_TYPE = 'application/zezar-widget';
export const MAX_HOSTS = 20;

const TYPE_ATTRIBUTE = new RegExp(`[\\s"']type\\s*=\\s*(["'])${MANIFEST_TYPE}\\1`, 'i');
const IMPORT = /^[^.\s]+\.[A-Za-z_][\w-]*$/;
const LABEL = /^[a-z0-9]([a-z0-9-]*[a-z0-9])?$/;

interface ParsedManifest {
  /** The defaults where the block is missing or broken. */
  readonly manifest: WidgetManifest;
  readonly error: string | null;
  readonly found: boolean;
}

/** What a widget's document says about itself. Never throws. */
export function parseManifest(html: unknown): ParsedManifest {
  const block = findBlock(typeof html === 'string' ? html : '');
  if (!block) return { manifest: normalizeManifest(), error: null, found: false };
  const refuse = (error: string) => ({ manifest: normalizeManifest(), error, found: true });
  try {
    const given: unknown = JSON.parse(block.text);
    // No page could be told of it, nor of any other widget in the same list.
    if (isTooDeep(given)) return refuse('组件清单嵌套过深');
    return { manifest: normalizeManifest(given), error: null, found: true };
  } catch (cause) {
    return refuse(`组件清单不是合法 JSON：${errorMessage(cause)}`);
  }
}

export function normalizeManifest(raw?: unknown): WidgetManifest {
  const given = fieldsOf(raw);
  const sizes = knownEntries(given.sizes, SIZES);
  return {
    name: readText(given.name, 80) || '未命名组件',
    description: readText(given.description, 500),
    help: readText(given.help, 4000),
    icon: readText(given.icon, 32),
    sdkVersion: Number.isInteger(given.sdkVersion) ? Number(given.sdkVersion) : SDK_VERSION,
    sizes: sizes.length > 0 ? sizes : ['medium', 'full'],
    libs: knownEntries(given.libs, LIBS),
    data: fieldsOf(given.data),
    imports: readEntries(given.imports).filter((entry) => IMPORT.test(entry)),
    permissions: knownEntries(given.permissions, PERMISSIONS),
    network: readHosts(given.network),
  };
}

/** The document with this manifest in place of the one it has, or in front. */
export function writeManifest(html: string, manifest: Partial<WidgetManifest>): string {
  // A "</script" in one of its texts would end the block.
  const json = JSON.stringify(manifest, null, 2).replaceAll('<', '\\u003c');
  const block = `<script type="${MANIFEST_TYPE}">\n${json}\n</script>`;
  const present = findBlock(html);
  if (present) return html.slice(0, present.start) + block + html.slice(present.end);

  const head = /<head(\s[^>]*)?>/i;
  return head.test(html) ? html.replace(head, (tag) => `${tag}\n${block}`) : `${block}\n${html}`;
}

function findBlock(html: string) {
  // Tag by tag, and also past one that never ends: a single pattern takes minutes for a hostile document.
  for (const { 0: tag, index: start } of html.matchAll(/<script\s[^>]*>?/gi)) {
    if (!TYPE_ATTRIBUTE.test(tag)) continue;
    const rest = html.slice(start + tag.length);
    const closing = /<\/script\s*>/i.exec(rest);
    if (!closing) return null;
    return {
      start,
      end: start + tag.length + closing.index + closing[0].length,
      text: rest.slice(0, closing.index),
    };
  }
  return null;
}

function readText(value: unknown, max: number): string {
  return typeof value === 'string' ? trimmedText(value, max) : '';
}

function readEntries(value: unknown): string[] {
  if (!Array.isArray(value)) return [];
  return value.flatMap((entry) => (typeof entry === 'string' && entry.trim()) || []);
}

function knownEntries<Known extends string>(value: unknown, known: readonly Known[]): Known[] {
  return readEntries(value).flatMap((entry) => known.filter((id) => id === entry));
}

function readHosts(value: unknown): string[] {
  const hosts = readEntries(value).map((entry) => entry.toLowerCase());
  return [...new Set(hosts.filter(isHostPattern))].slice(0, MAX_HOSTS);
}

function isHostPattern(pattern: string): boolean {
  const labels = pattern.replace(/^\*\./, '').split('.');
  return labels.length > 1 && labels.every((label) => LABEL.test(label)) && !/^[\d.]+$/.test(pattern);
}
