import { mediaKind } from '../../../common/markdown/storedFiles';
import type { DocumentAttachment } from '../../../common/types/notes/noteDocument';
import { makeElement } from '../../markdown/preview/makeElement';

const FOLDERS = /^(?:attachments|audio)\//i;
/** Stored files are named after their content, which tells a reader nothing. */
const STORED_NAME = /^[\da-f]{40}(?:\.|$)/i;
const MAX_BADGE_LENGTH = 5;

/** Puts cards in the place of links to attached files and of recordings. Answers the files, in the order of the cards. */
export function attachmentsToCards(page: ParentNode, isLinked: boolean): readonly DocumentAttachment[] {
  const attachments: DocumentAttachment[] = [];
  for (const element of page.querySelectorAll('a, img')) {
    const ref = readPath(element);
    if (!FOLDERS.test(ref) || mediaKind(ref) === 'image') continue;
    const attachment = { id: attachments.length, ref, name: readLabel(element) || nameFile(ref) };
    attachments.push(attachment);
    // Pictures in a link are worth seeing without it.
    element.replaceWith(...element.querySelectorAll('img'), makeCard(attachment, isLinked));
  }
  return attachments;
}

/** Inside the user-data folder, for a stored file. */
function readPath(element: Element): string {
  const address =
    element.getAttribute('data-original-src') ??
    element.getAttribute(element.tagName === 'A' ? 'href' : 'src') ??
    '';
  return address.replace(/^app:\/\//i, '').replace(/[?#].*$/s, '');
}

function readLabel(element: Element): string {
  return (element.getAttribute('alt') || element.textContent || '').trim();
}

function nameFile(path: string): string {
  const fileName = path.slice(path.lastIndexOf('/') + 1);
  return fileName && !STORED_NAME.test(fileName) ? fileName : `附件${findExtension(path)}`;
}

/** With its dot, or "". */
function findExtension(path: string): string {
  return /\.[a-z\d]+$/i.exec(path)?.[0] ?? '';
}

function makeCard({ id, ref, name }: DocumentAttachment, isLinked: boolean): HTMLElement {
  const extension = findExtension(ref).slice(1).toUpperCase();
  const badge = mediaKind(ref) === 'audio' ? 'AUDIO' : extension.slice(0, MAX_BADGE_LENGTH) || '文件';
  const hint = isLinked ? '资料包附件' : '本地附件 · 未嵌入此文档';
  const card = makeElement(
    isLinked ? 'a' : 'span',
    { className: 'export-attachment-card' },
    // The blanks count where the styles aren't read.
    makeElement('span', { className: 'export-attachment-icon' }, badge),
    ' ',
    makeElement(
      'span',
      { className: 'export-attachment-content' },
      makeElement('span', { className: 'export-attachment-name' }, name ?? ''),
      ' ',
      makeElement('span', { className: 'export-attachment-hint' }, hint),
    ),
  );
  card.dataset.zezarAttachmentRef = ref;
  // The core puts the file's place in the bundle there.
  if (isLinked) card.setAttribute('href', `zezar-attachment://${id}`);
  return card;
}
