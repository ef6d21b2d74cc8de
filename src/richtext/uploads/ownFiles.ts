/*
 * Compares the documents named in a note before and after a transaction, and gives new places of
 * the same file a copy of it. The copies are made in the background: giveOwnFile follows its place
 * through later edits and writes the new name once the copy is there. Each such task is tracked as
 * an upload, so whoever flushes the editor waits for it. What was cut is remembered in cutFiles,
 * which all editors share, so a file can move between notes.
 */
import { type Editor, type EditorEvents, Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import type { Mark, Node } from '@tiptap/pm/model';
import type { Transaction } from '@tiptap/pm/state';
import { Mapping, ReplaceStep } from '@tiptap/pm/transform';
import { copyFile, cutFiles, isCopiedFile, isDocument } from '../../markdown/paste/ownFiles';
import { wordUnderWay } from '../../store/saving/wordUnderWay';
import { uploadsOf } from './Uploads';

interface PlacedFile {
  readonly file: string;
  readonly position: number;
}

/** A document that is pasted or duplicated gets a file of its own. What is cut or moved keeps its file, which may be open. */
export const ownFiles = Extension.create({
  name: 'ownFiles',
  onTransaction({ editor, transaction, appendedTransactions }) {
    // Tiptap sets "preventUpdate" on content that is put in without an update event, which is no
    // paste.
    if (!transaction.docChanged || transaction.getMeta('preventUpdate')) return;
    // Asked for separately, because cutting a node without content changes the size by only 1 and
    // would pass for a single letter below.
    const isCut = transaction.getMeta('uiEvent') === 'cut';
    const added = new Set(findAdded(transaction));
    const { doc } = editor.state;
    // A single letter. Looking through a long text for each would hold up who types.
    if (added.size === 0 && !isCut && Math.abs(doc.content.size - transaction.before.content.size) < 2)
      return;
    const [before, after] = [findFiles(transaction.before), findFiles(doc)];
    // Has to include the appended transactions, since the positions are compared with those in the
    // final document.
    const mapping = new Mapping(
      [transaction, ...appendedTransactions].flatMap(({ mapping }) => mapping.maps),
    );
    const copies = isHistoryTransaction(transaction)
      ? findTakenBack(before, after)
      : [...added].flatMap((file) => findCopies(file, before, after, mapping));
    // What leads to one document in the original does so in the copy.
    const owned = new Map([...new Set(copies.map(({ file }) => file))].map((file) => [file, copyFile(file)]));
    // Places of the same file share one promise, and so one copy.
    for (const { file, position } of copies)
      void uploadsOf(editor).trackUpload(giveOwnFile(editor, position, owned.get(file) ?? file));
    // Comes after findTakenBack, whose question to cutFiles must not count this transaction yet.
    cutFiles.follow(
      before.map(({ file }) => file),
      after.map(({ file }) => file),
      isCut,
    );
  },
});

function findCopies(
  file: string,
  before: readonly PlacedFile[],
  after: readonly PlacedFile[],
  mapping: Mapping,
): readonly PlacedFile[] {
  // deletedAfter tells that the node starting at this position is gone. With a block at 0 and its
  // duplicate at 1, 0 stays and only 1 is new.
  const former = before.filter((one) => one.file === file).map(({ position }) => mapping.mapResult(position));
  const staying = new Set(former.filter(({ deletedAfter }) => !deletedAfter).map(({ pos }) => pos));
  const come = after.filter((one) => one.file === file && !staying.has(one.position));
  if (staying.size > 0) return come;
  // With one former place deleted and two new ones, the first keeps the file and the second gets a
  // copy.
  if (former.length > 0) return come.slice(former.length); // They have moved.
  // The file is new to this note, so it depends on whether it was copied or cut elsewhere.
  return isCopiedFile(file) ? come : [];
}

/** Their cut is undone, and they were pasted into another note meanwhile. */
function findTakenBack(before: readonly PlacedFile[], after: readonly PlacedFile[]): readonly PlacedFile[] {
  const former = new Set(before.map(({ file }) => file));
  return after.filter(({ file }) => !former.has(file) && cutFiles.hasPlaceAgain(file));
}

async function giveOwnFile(
  editor: Editor,
  position: number,
  copied: Promise<string> | string,
): Promise<void> {
  let place: number | undefined = position;
  // Copying takes a while, and the text may change meanwhile. Once the place is deleted it stays
  // undefined, and nothing is renamed.
  const follow = ({ transaction, appendedTransactions }: EditorEvents['transaction']) => {
    for (const { mapping } of [transaction, ...appendedTransactions]) {
      const moved = place === undefined ? undefined : mapping.mapResult(place);
      place = moved?.deletedAfter ? undefined : moved?.pos;
    }
  };
  editor.on('transaction', follow);
  try {
    const own = await copied;
    // Changing the text in the middle of a composition could break it. The place is checked only
    // after this wait, as it may move until then.
    await wordUnderWay();
    if (place === undefined || editor.isDestroyed) return;
    const { tr } = editor.state;
    nameFile(tr, place, own);
    // Undo must not bring the shared name back. Renaming makes no ReplaceStep and keeps the size,
    // so by itself it sets off no further copy.
    editor.view.dispatch(tr.setMeta('addToHistory', false));
  } finally {
    editor.off('transaction', follow);
  }
}

function nameFile(tr: Transaction, place: number, own: string): void {
  const first = tr.doc.nodeAt(place);
  if (!first?.isText) return void tr.setNodeAttribute(place, 'src', own);
  const file = fileOf(first);
  let at = place;
  // Renames the whole run of text nodes that findFiles counts as one link. Marks don't change
  // sizes, so the positions hold.
  for (let node: Node | null = first; node && fileOf(node) === file; node = tr.doc.nodeAt(at)) {
    const link = linkOf(node);
    const end = at + node.nodeSize;
    if (link) tr.addMark(at, end, link.type.create({ ...link.attrs, href: own, reference: null }));
    at = end;
  }
}

/**
 * May name files that were there already, as when somebody types inside a link; findCopies sorts
 * these out.
 */
function findAdded({ steps }: Transaction): readonly string[] {
  return steps.flatMap((step) => {
    const files: string[] = [];
    if (step instanceof ReplaceStep)
      step.slice.content.descendants((node) => {
        const file = fileOf(node);
        if (file) files.push(file);
      });
    return files;
  });
}

/** A link stands at one place, also where a part of it is bold. */
function findFiles(doc: Node): readonly PlacedFile[] {
  const files: PlacedFile[] = [];
  let link: { readonly file: string; readonly end: number } | undefined;
  doc.descendants((node, position) => {
    const file = fileOf(node);
    const goesOn = node.isText && link?.end === position && link.file === file;
    if (file && !goesOn) files.push({ file, position });
    // Anything but linked text ends the run, so the same link in the next paragraph is a place of
    // its own.
    link = file && node.isText ? { file, end: position + node.nodeSize } : undefined;
  });
  return files;
}

/** Imported notes name their documents in links. */
function fileOf(node: Node): string | undefined {
  const address: unknown = node.isText ? linkOf(node)?.attrs.href : node.attrs.src;
  // Without the prefix, both ways to write an address compare as equal.
  const file = typeof address === 'string' ? address.replace(/^app:\/\//, '') : '';
  return isDocument(file) ? file : undefined;
}

function linkOf({ marks }: Node): Mark | undefined {
  return marks.find(({ type }) => type.name === 'link');
}
