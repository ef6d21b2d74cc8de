import type { MarkdownIt } from 'markdown-it';
import { CALLOUT_LOOKS, CALLOUT_TYPES } from '../dialect/calloutTypes';

interface CalloutBox {
  readonly className: string;
  /** In lower case. Unknown ones look like a note. */
  readonly type: string;
  readonly title: string;
  readonly isEmpty?: boolean;
}

/** It would go on behind the title. */
const OPEN_TAG = /<([a-z]+)(?:\s[^<>]*)?>(?!.*<\/\1>)/i;

/** The titled box of a callout, up to where its content begins. */
export function openCalloutBox(
  md: MarkdownIt,
  { className, type, title, isEmpty }: CalloutBox,
  env?: unknown,
): string {
  const { icon, label } = CALLOUT_LOOKS.get(type) ?? CALLOUT_TYPES.note;
  const words = OPEN_TAG.test(title)
    ? md.utils.escapeHtml(title)
    : md.renderInline(title || label, env ?? {});
  const headerStyle = isEmpty ? ' style="margin-bottom:0"' : '';
  return (
    `<div class="${className} ${className}-${type}"><div class="${className}-header"${headerStyle}>` +
    `<span class="${className}-icon">${icon}</span>` +
    `<span class="${className}-title">${words}</span></div>` +
    `<div class="${className}-content">`
  );
}

export const CALLOUT_BOX_END = '</div></div>\n';
