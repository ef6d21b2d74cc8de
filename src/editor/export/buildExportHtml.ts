import { createTitleLookup } from '../../../common/markdown/wikiLinks';
import { parseTags } from '../../../common/parseTags';
import type { DocumentAttachment } from '../../../common/types/notes/noteDocument';
import { fetchTodos } from '../../api/todos';
import { createMarkdownRenderer } from '../../markdown/createMarkdownRenderer';
import { CALLOUT_TYPES } from '../../markdown/dialect/calloutTypes';
import { toPlainText } from '../../markdown/dialect/findSection';
import { escapeMarkup } from '../../markdown/escapeMarkup';
import { isSameTitle } from '../../markdown/links/findWikiTarget';
import { embedNotes } from '../../markdown/preview/embeds/fillEmbeds';
import { findLinkedTasks, showTodoState } from '../../markdown/preview/linkedTasks';
import { makeElement } from '../../markdown/preview/makeElement';
import { renderNote } from '../../markdown/renderNote';
import { useLinkGraphStore } from '../../store/linkGraphStore';
import { readAllNotes } from '../../store/main/notes/AllNotes';
import { attachmentsToCards } from './attachmentsToCards';
import { drawEmbeds } from './drawEmbeds';
import styles from './exportStyles.css?inline';
import { inlineImages } from './inlineImages';
import { markWords } from './markWords';
import { mathFontStyles } from './mathFontStyles';

export interface ExportedNote {
  readonly title: string;
  /** Markdown. */
  readonly content: string;
  /** Joined by ",". */
  readonly tags: string;
  readonly theme: 'light' | 'dark';
}

export const UNTITLED = '未命名笔记';

/** Wherever the file is opened, nothing in it runs, and it loads only pictures. */
const POLICY = [
  "default-src 'none'",
  "style-src 'unsafe-inline'",
  'img-src data: https: http: file:',
  'font-src data:',
  "base-uri 'none'",
  "form-action 'none'",
].join('; ');

interface ExportedPage {
  /** A whole document that needs nothing else to be shown. */
  readonly html: string;
  readonly attachments: readonly DocumentAttachment[];
}

/** Only a bundle has copies of the attached files, so only there the cards link to them. */
export async function buildExportHtml(
  note: ExportedNote,
  format: 'html' | 'pdf' | 'png' | 'bundle',
): Promise<ExportedPage> {
  const renderer = createMarkdownRenderer({
    html: true,
    pluginOptions: {
      customContainer: { className: 'markdown-container' },
      wikiLink: { isTitle: createTitleLookup(useLinkGraphStore.getState().titleById.values()) },
    },
  });
  // Nothing in the content of a template loads or runs.
  const template = document.createElement('template');
  // Blank lines are kept, but at the end they could ask for an empty page.
  const render = (text: string) => renderNote(renderer, text);
  template.innerHTML = render(note.content.trimEnd());
  if (note.content.includes('![[')) embedNotes(template.content, await readAllNotes(), render);
  const attachments = attachmentsToCards(template.content, format === 'bundle');
  await inlineImages(template.content);
  await drawEmbeds(template.content, note.theme);
  await tickLinkedTasks(template.content);
  markSections(template.content, note.title);
  // Only the program knows what they lead to.
  for (const link of template.content.querySelectorAll('a[href^="app:" i]')) {
    link.replaceWith(...link.childNodes);
  }
  for (const table of template.content.querySelectorAll('table')) {
    markWords(table);
    // For word processors, which don't read the styles.
    Object.assign(table, { border: '1', cellSpacing: '0', cellPadding: '5' });
    const scroller = makeElement('div', { className: 'export-table' });
    table.replaceWith(scroller);
    scroller.append(table);
  }
  // Nobody can unfold a picture. For paper the styles do it.
  if (format === 'png') for (const box of template.content.querySelectorAll('details')) box.open = true;
  return { html: layOut(note, template.innerHTML, await mathFontStyles(template.content)), attachments };
}

/** A table of contents leads to the sections of the file. */
function markSections(page: ParentNode, title: string): void {
  const headings = [...page.querySelectorAll('h1, h2, h3, h4, h5, h6')];
  for (const link of page.querySelectorAll<HTMLElement>('a[data-wiki-section]')) {
    const { wikiTarget = '', wikiSection = '' } = link.dataset;
    if (wikiTarget && !isSameTitle(wikiTarget, title)) continue;
    const name = toPlainText(wikiSection);
    const heading = headings.find(({ textContent }) => toPlainText(textContent ?? '').includes(name));
    heading?.prepend(makeElement('span', { id: link.getAttribute('href')?.slice(1) }));
  }
}

async function tickLinkedTasks(page: ParentNode): Promise<void> {
  const tasks = findLinkedTasks(page);
  if (tasks.length === 0) return;
  const todos = await fetchTodos({ includeCompleted: true });
  for (const task of tasks) showTodoState(task, todos);
}

function layOut({ title, tags, theme }: ExportedNote, body: string, fonts: string): string {
  const heading = escapeMarkup(title || UNTITLED);
  return `<!DOCTYPE html>
<html lang="zh-CN" data-theme="${theme}">
<head>
<meta charset="utf-8">
<meta http-equiv="Content-Security-Policy" content="${POLICY}">
<meta name="viewport" content="width=device-width, initial-scale=1">
<title>${heading}</title>
<style>
${styles}
${CALLOUT_COLORS}
${fonts}
</style>
</head>
<body>
<div class="export-root">
<h1 class="export-title">${heading}</h1>
${layOutTags(parseTags(tags))}
<div class="export-body markdown-preview">${body}</div>
</div>
</body>
</html>
`;
}

function layOutTags(tags: readonly string[]): string {
  if (tags.length === 0) return '';
  const names = tags.map((tag) => `<span class="export-tag">#${escapeMarkup(tag)}</span>`);
  // What doesn't read the styles, such as a word processor, would run them together.
  return `<div class="export-tags">${names.join(' ')}</div>`;
}

const CALLOUT_COLORS = Object.entries(CALLOUT_TYPES)
  .map(
    ([type, { color }]) =>
      `:is(.markdown-callout-${type}, .markdown-container-${type}) { --accent: ${color}; }`,
  )
  .join('\n');
