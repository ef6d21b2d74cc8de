/*
 * Turns whatever a sender hands over into a clip and save options with known types, so that later
 * code need not check each field again. Both readers take unknown input apart with fieldsOf and
 * replace unusable values by empty text or a default. Tags leave here as they were sent; mergeTags
 * tidies them when two lists are joined.
 */
import { fieldsOf } from '../../../common/isRecord';
import type { ClipKind, ClipSettings } from '../../../common/types/plugins/clip';

const MOST_TAGS = 10;
const DEFAULT_TAGS = ['剪藏'];

/** What was not given is empty. */
export interface Clip {
  readonly kind: ClipKind;
  readonly url: string;
  readonly title: string;
  readonly markdown: string;
  readonly html: string;
  readonly cover: string;
  readonly siteName: string;
  readonly byline: string;
  readonly excerpt: string;
  readonly tags: readonly string[];
  /** The sender has shown the default tags to the user: those that are not among its own were taken out. */
  readonly replacesDefaultTags: boolean;
}

export interface SaveOptions extends ClipSettings {
  readonly allowDuplicate: boolean;
  readonly localizeImages: boolean;
  readonly source: string;
}

/** Plugins and other programs may send anything. */
export function readClip(sent: unknown): Clip {
  const clip = fieldsOf(sent);
  const target = fieldsOf(clip.target);
  return {
    kind: clip.kind === 'selection' || clip.kind === 'bookmark' ? clip.kind : 'article',
    url: readText(clip.url).trim(),
    title: readText(clip.title),
    markdown: readText(clip.markdown),
    html: readText(clip.html),
    cover: readText(clip.cover).trim(),
    siteName: readText(clip.siteName),
    byline: readText(clip.byline).replace(/^作者\s*[:：]\s*/, ''),
    excerpt: readText(clip.excerpt),
    tags: readTags(target.tags),
    replacesDefaultTags: target.replacesDefaultTags === true,
  };
}

/**
 * For the three settings with a default, a sent false wins over a default of true; only null or
 * undefined falls back. Images are localized unless the sender says exactly false.
 */
export function readOptions(sent: unknown, defaults: Partial<ClipSettings> = {}): SaveOptions {
  const options = fieldsOf(sent);
  return {
    defaultTags: defaults.defaultTags ?? DEFAULT_TAGS,
    aiSummary: Boolean(options.aiSummary ?? defaults.aiSummary),
    aiTags: Boolean(options.aiTags ?? defaults.aiTags),
    createTodo: Boolean(options.createTodo ?? defaults.createTodo),
    allowDuplicate: Boolean(options.allowDuplicate),
    localizeImages: options.localizeImages !== false,
    source: readText(options.source) || 'app',
  };
}

/**
 * The tags in first keep their places when the limit cuts the list. [' #a ', 'b'] with ['a', '#']
 * gives ['a', 'b'].
 */
export function mergeTags(first: readonly string[], added: readonly string[]): string[] {
  // The second trim is for a space after the hash. Only one hash goes, so '##a' becomes '#a'.
  const names = [...first, ...added].map((tag) => tag.trim().replace(/^#/, '').trim());
  // Empty names and duplicates go before the cut, so they use up no places.
  return [...new Set(names.filter(Boolean))].slice(0, MOST_TAGS);
}

/**
 * Text is split at Western and Chinese commas. Without any tags this gives one empty string, which
 * mergeTags drops.
 */
function readTags(tags: unknown): string[] {
  return Array.isArray(tags) ? tags.map((tag) => String(tag ?? '')) : readText(tags).split(/[,，]/);
}

function readText(value: unknown): string {
  return typeof value === 'string' ? value : '';
}
