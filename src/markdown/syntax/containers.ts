/*
 * Turns blocks fenced by colons into callouts, folding details, code groups and custom boxes. A
 * list describes each kind by a pattern and its opening and closing HTML, and a loop registers
 * every entry with markdown-it-container. The pattern is used twice: first to decide whether a
 * line opens the block, then on the opening token to get the type, title or CSS out of the same
 * line.
 */
import type { MarkdownIt } from 'markdown-it';
import containerPlugin from 'markdown-it-container';
import { CALLOUT_TYPES } from '../dialect/calloutTypes';
import { CALLOUT_BOX_END, openCalloutBox } from './calloutBox';
import type { ClassOption } from './classOption';

interface Container {
  /**
   * Names the rule and its tokens inside the library. What a writer types is matched by `heading`,
   * hence `code_group` here but `code-group` there.
   */
  readonly name: string;
  /** Reads what stands behind the colons. The last group is the title. */
  readonly heading: RegExp;
  readonly open: (groups: readonly string[]) => string;
  /**
   * Must close exactly the elements that `open` leaves open.
   */
  readonly end: string;
}

/**
 * `details` has an entry of its own below, with other markup.
 */
const CALLOUTS = Object.keys(CALLOUT_TYPES).filter((type) => type !== 'details');

/** `::: type title`, closed by `:::`. A line of colons with any other name is text. */
export function calloutContainerPlugin(
  md: MarkdownIt,
  { className = 'markdown-callout' }: ClassOption = {},
): void {
  for (const { name, heading, open, end } of describeContainers(md, className)) {
    // The text behind the colons starts with a blank, as in ` warning Look`, and the patterns are
    // anchored at the beginning.
    const read = (line: string) => heading.exec(line.trim());
    containerPlugin(md, name, {
      validate: (line) => read(line) !== null,
      render: (tokens, index) => {
        const token = tokens[index];
        // Nesting is 1 for the opening token and -1 for the closing one.
        if (token?.nesting !== 1) return end;
        const [, ...groups] = read(token.info) ?? [];
        // A group that took no part in the match is undefined, such as the braces in `custom
        // Title`. It becomes "".
        return open(groups.map((group) => (group ?? '').trim()));
      },
    });
  }
}

function describeContainers(md: MarkdownIt, className: string): readonly Container[] {
  const { escapeHtml } = md.utils;
  const content = `<div class="${className}-content">`;
  return [
    {
      name: 'callout',
      heading: new RegExp(`^(${CALLOUTS.join('|')})(.*)$`, 's'),
      open: ([type = '', title = '']) => openCalloutBox(md, { className, type, title }),
      end: CALLOUT_BOX_END,
    },
    {
      name: 'details',
      heading: /^details(.*)$/s,
      open: ([title]) =>
        `<details class="${className} ${className}-details"><summary class="${className}-header">` +
        `<span class="${className}-icon">${CALLOUT_TYPES.details.icon}</span>` +
        `<span>${escapeHtml(title || CALLOUT_TYPES.details.label)}</span></summary>${content}`,
      end: '</div></details>\n',
    },
    {
      name: 'code_group',
      heading: /^code-group/,
      open: () =>
        `<div class="${className} ${className}-code-group"><div class="${className}-code-tabs"></div>` +
        `<div class="${className}-code-content">`,
      end: '</div></div>\n',
    },
    {
      name: 'custom',
      heading: /^custom\s*(?:\{([^}]*)\})?(.*)$/s,
      // `custom{color: "red"} Title` gives the CSS `color: "red"` and the title `Title`. Without a
      // title the heading is "", and no element is written for it.
      open: ([css = '', title]) => {
        const heading =
          title &&
          `<div class="${className}-title" style="font-weight: 600; margin-bottom: 0.5rem;">${escapeHtml(title)}</div>`;
        return `<div class="${className} ${className}-custom" style="${escapeHtml(css)}">${heading}${content}`;
      },
      end: '</div></div>\n',
    },
  ];
}
