import { type Editor, type EditorEvents, Extension } from '@tiptap/core';
import { isHistoryTransaction } from '@tiptap/pm/history';
import type { Node } from '@tiptap/pm/model';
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
    if (!transaction.docChanged || transaction.getMeta('preventUpdate')) return;
    const isCut = transaction.getMeta('uiEvent') === 'cut';
    const added = new Set(findAdded(transaction));
    const { doc } = editor.state;
    // A single letter. Looking through a long text for each would hold up who types.
    if (added.size === 0 && !isCut && Math.abs(doc.content.size - transaction.before.content.size) < 2)
      return;
    const [before, after] = [findFiles(transaction.before), findFiles(doc)];
    const mapping = new Mapping(
      [transaction, ...appendedTransactions].flatMap(({ mapping }) => mapping.maps),
    );
    const copies = isHistoryTransaction(transaction)
      ? findTakenBack(before, after)
      : [...added].flatMap((file) => findCopies(file, before, after, mapping));
    for (const copy of copies) void uploadsOf(editor).trackUpload(giveOwnFile(editor, copy));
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
  const former = before.filter((one) => one.file === file).map(({ position }) => mapping.mapResult(position));
  const staying = new Set(former.filter(({ deletedAfter }) => !deletedAfter).map(({ pos }) => pos));
  const come = after.filter((one) => one.file === file && !staying.has(one.position));
  const hasMoved = staying.size === 0 && (former.length > 0 || !isCopiedFile(file));
  return hasMoved ? come.slice(1) : come;
}

/** Their cut is undone, and they were pasted into another note meanwhile. */
function findTakenBack(before: readonly PlacedFile[], after: readonly PlacedFile[]): readonly PlacedFile[] {
  const former = new Set(before.map(({ file }) => file));
  return after.filter(({ file }) => !former.has(file) && cutFiles.hasPlaceAgain(file));
}

async function giveOwnFile(editor: Editor, { file, position }: PlacedFile): Promise<void> {
  let place: number | undefined = position;
  const follow = ({ transaction, appendedTransactions }: EditorEvents['transaction']) => {
    for (const { mapping } of [transaction, ...appendedTransactions]) {
      const moved = place === undefined ? undefined : mapping.mapResult(place);
      place = moved?.deletedAfter ? undefined : moved?.pos;
    }
  };
  editor.on('transaction', follow);
  try {
    const own = await copyFile(file);
    await wordUnderWay();
    if (place === undefined || editor.isDestroyed) return;
    const { tr } = editor.state;
    editor.view.dispatch(tr.setNodeAttribute(place, 'src', own).setMeta('addToHistory', false));
  } finally {
    editor.off('transaction', follow);
  }
}

function findAdded({ steps }: Transaction): readonly string[] {
  return steps.flatMap((step) => {
    const files: string[] = [];
    if (step instanceof ReplaceStep)
      step.slice.content.descendants((node) => void files.push(...fileOf(node)));
    return files;
  });
}

function findFiles(doc: Node): readonly PlacedFile[] {
  const files: PlacedFile[] = [];
  doc.descendants((node, position) => {
    for (const file of fileOf(node)) files.push({ file, position });
  });
  return files;
}

function fileOf({ attrs: { src } }: Node): readonly string[] {
  const file = typeof src === 'string' ? src.replace(/^app:\/\//, '') : '';
  return isDocument(file) ? [file] : [];
}
