/*
 * Draws the notes that a rendered page embeds into the elements marked for them. fillEmbeds gets
 * each note through withEmbeddedNote, which may answer at once, later or both, while embedNotes
 * looks it up in a given list and is done in one pass. Both hand over to fillEmbed, which swaps
 * the element's content for what drawEmbed builds: a placeholder, or a header with a link above
 * the note's rendered text. The embedRendered mark and a not-found placeholder directly inside the
 * element decide what a further call of fillEmbeds leaves alone.
 */
import type { PageNote } from '../../../../common/types/notes/note';
import { isWhiteboardNote } from '../../../utils/whiteboards/whiteboardContent';
import { findSection } from '../../dialect/findSection';
import { findWikiTarget } from '../../links/findWikiTarget';
import { protectCodeAndMath } from '../../normalise/protectCodeAndMath';
import { makeElement } from '../makeElement';
import { noteAddress } from '../noteAddress';
import { parsePage } from '../parsePage';
import type { RenderMarkdown } from '../usePreviewRenderer';
import { withEmbeddedNote } from './withEmbeddedNote';

const EMBED = 'markdown-wiki-link-embed';
const NOT_FOUND = 'markdown-wiki-link-not-found';

/**
 * Puts the notes that a text embeds in their places. `onLateEmbed` tells of those that came later than this call. What is
 * filled stays as it is; notes that were missing are looked for once more.
 */
export function fillEmbeds(page: Element, render: RenderMarkdown, onLateEmbed: () => void): void {
  // Answers that come while the loop still runs find this false and stay silent; those that come
  // after it call onLateEmbed.
  let isLate = false;
  for (const embed of page.querySelectorAll<HTMLElement>(`.${EMBED}[data-embed-target]`)) {
    const { embedTarget: target, embedSection: section = '', embedRendered } = embed.dataset;
    // The placeholder of a whiteboard lacks the not-found class, so it counts as filled. A missing
    // note or section is tried again.
    const isFilled = embedRendered && !embed.querySelector(`:scope > .${NOT_FOUND}`);
    // The search starts at the parent, since closest would otherwise match the embed itself.
    const isInOther = embed.parentElement?.closest(`.${EMBED}`);
    if (isFilled || isInOther) continue;
    embed.dataset.embedRendered = '1';
    if (!target) continue;
    withEmbeddedNote(target, (note) => {
      fillEmbed(embed, { target, section }, note, render);
      if (isLate) onLateEmbed();
    });
  }
  isLate = true;
}

/** For a page that is drawn once, with all notes at hand. */
export function embedNotes(page: ParentNode, notes: readonly PageNote[], render: RenderMarkdown): void {
  for (const embed of page.querySelectorAll<HTMLElement>(`.${EMBED}[data-embed-target]`)) {
    const { embedTarget: target = '', embedSection: section = '' } = embed.dataset;
    if (target) fillEmbed(embed, { target, section }, findWikiTarget(notes, target), render);
  }
}

interface EmbedLink {
  readonly target: string;
  readonly section: string;
}

function fillEmbed(
  embed: HTMLElement,
  link: EmbedLink,
  note: PageNote | undefined,
  render: RenderMarkdown,
): void {
  try {
    // drawEmbed is done before replaceChildren starts, so an error in it leaves the former content
    // standing.
    embed.replaceChildren(...drawEmbed(link, note, render));
  } catch (error) {
    console.error('[MarkdownPreview] wiki embed 渲染失败:', error);
  }
}

function drawEmbed(link: EmbedLink, note: PageNote | undefined, render: RenderMarkdown): readonly Element[] {
  const { target, section } = link;
  // The target "Plan" with the section "Goals" is shown as "Plan > Goals".
  const name = section ? `${target} > ${section}` : target;
  if (!note) return [makePlaceholder('📄', `${name}（未找到）`, NOT_FOUND)];
  if (isWhiteboardNote(note)) return [makePlaceholder('🗒', `${target}（白板，暂不支持嵌入）`)];
  const text = section ? findSection(note.content, section) : note.content;
  // Only undefined means that the section is missing; an empty text goes on to be drawn.
  if (text === undefined) return [makePlaceholder('📄', `${name}（章节未找到）`, NOT_FOUND)];

  const title = makeElement(
    'a',
    { className: `markdown-wiki-link ${EMBED}-title`, href: noteAddress(target, section) },
    name,
  );
  title.dataset.wikiTarget = target;
  if (section) title.dataset.wikiSection = section;
  return [
    makeElement('div', { className: `${EMBED}-header` }, makeIcon('📄'), title),
    makeElement('div', { className: `${EMBED}-body` }, parsePage(render(withoutEmbeds(text.trimEnd())))),
  ];
}

/** What an embedded note embeds itself is only linked, so that notes may embed each other. */
function withoutEmbeds(markdown: string): string {
  // For example, "![[Plan]]" becomes "[[Plan]]".
  return protectCodeAndMath(markdown, (text) => text.replaceAll('![[', '[['));
}

function makePlaceholder(icon: string, text: string, className = ''): HTMLElement {
  const title = makeElement('span', { className: `${EMBED}-title` }, text);
  return makeElement('div', { className: `${EMBED}-placeholder ${className}`.trim() }, makeIcon(icon), title);
}

function makeIcon(icon: string): HTMLElement {
  return makeElement('span', { className: `${EMBED}-icon` }, icon);
}
