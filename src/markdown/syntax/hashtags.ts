import type { MarkdownIt } from 'markdown-it';
import { addElementRule } from './addElementRule';
import type { ClassOption } from './classOption';

interface HashtagOptions extends ClassOption {
  /** The caller answers clicks. */
  readonly isClickable?: boolean;
}

const TAG = /#([a-z_\u4e00-\u9fa5][\w\u4e00-\u9fa5-]*)/iy;
/** What may stand on either side. A no-break space stands for a blank. */
const EDGE = /[ \u00a0\t\n\r,.;:!?)\]}>]/;

/** `#tag`, where nothing that belongs to a word or an address touches it */
export function hashtagPlugin(
  md: MarkdownIt,
  { className = 'markdown-tag', isClickable }: HashtagOptions = {},
): void {
  addElementRule(md, 'emphasis', 'hashtag', ({ src, pos }) => {
    if (src[pos] !== '#' || !mayFollow(src, pos)) return undefined;
    TAG.lastIndex = pos;
    const [text, tag = ''] = TAG.exec(src) ?? [];
    if (!text) return undefined;
    const end = pos + text.length;
    if (end < src.length && !EDGE.test(src.charAt(end))) return undefined;
    return {
      tag: 'span',
      attributes: {
        class: className,
        'data-tag': tag,
        'data-tag-clickable': isClickable ? 'true' : undefined,
      },
      text,
      end,
    };
  });
}

function mayFollow(text: string, position: number): boolean {
  const before = text.charAt(position - 1);
  // A tag may stand in parentheses, but `[label](#anchor)` holds none.
  return position === 0 || EDGE.test(before) || (before === '(' && text[position - 2] !== ']');
}
