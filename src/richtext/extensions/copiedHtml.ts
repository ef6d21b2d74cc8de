import { Extension } from '@tiptap/core';
import { DOMSerializer, type Node, type Schema, type Slice } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { standIn } from '../../markdown/paste/html/standIns';
import { embedPictures } from '../../markdown/paste/pictures/embedPictures';
import { whiteboardPreviewUrl } from '../../utils/whiteboards/whiteboardPreviewUrl';
import { describeNode, findBoard } from '../bridge/describeNode';
import { findCutEnds, noteCutEnds, WHOLE_LINES } from '../paste/cutEnds';
import { showToOthers } from './showToOthers';

const STORED = 'img[data-stored-src^="images/"]';

/** The HTML of what is copied or dragged. */
export const copiedHtml = Extension.create({
  name: 'copiedHtml',
  addProseMirrorPlugins() {
    const serializer = new ClipboardSerializer(this.editor.schema);
    const noteSlice = (slice: Slice, { state }: EditorView) => {
      // Overwritten at each copy, because one serializer serves the editor throughout. The slice
      // itself goes on unchanged.
      serializer.cutEnds = findCutEnds(slice, state.selection);
      return slice;
    };
    return [new Plugin({ props: { clipboardSerializer: serializer, transformCopied: noteSlice } })];
  },
});

class ClipboardSerializer extends DOMSerializer {
  cutEnds = WHOLE_LINES;

  constructor(schema: Schema) {
    // The schema's own writer stays in use for each node that describeToOthers answers with
    // undefined.
    const nodes = Object.entries(DOMSerializer.nodesFromSchema(schema)).map(([name, write]) => [
      name,
      (node: Node) => describeToOthers(node) ?? write(node),
    ]);
    super(Object.fromEntries(nodes), DOMSerializer.marksFromSchema(schema));
  }

  override serializeFragment(...[fragment, options, target]: Parameters<DOMSerializer['serializeFragment']>) {
    const copied = super.serializeFragment(fragment, options, target);
    // Without a target it is all that is copied, and not the inside of one of its nodes.
    if (copied instanceof DocumentFragment && !target) {
      embedPictures(copied.querySelectorAll(STORED));
      showToOthers(copied);
      noteCutEnds(copied, this.cutEnds);
    }
    return copied;
  }
}

/** In it, no picture loads. */
const apart = document.implementation.createHTMLDocument();

function describeToOthers(node: Node): Element | readonly ['p', readonly ['br']] | undefined {
  // Without a line break, other programs show no empty paragraph.
  if (node.type.name === 'paragraph' && node.childCount === 0) return ['p', ['br']];
  const words = describeNode(node);
  if (!words) return undefined;
  // The schema's plain serializer is needed here. ClipboardSerializer would call describeToOthers
  // for the same node again, without end.
  const serializer = DOMSerializer.fromSchema(node.type.schema);
  const own = apart.createElement('div');
  own.append(serializer.serializeNode(node, { document: apart }));
  const shown = drawBoard(node) ?? serializer.serializeFragment(words, { document: apart });
  return standIn(own.innerHTML, node.isInline ? 'span' : 'div', shown);
}

/** As it was when it was saved. */
function drawBoard(node: Node): Element | undefined {
  const board = node.type.name === 'whiteboardEmbed' ? findBoard(node) : undefined;
  if (!board) return undefined;
  const picture = apart.createElement('img');
  picture.src = whiteboardPreviewUrl(board);
  picture.alt = board.title ?? '';
  embedPictures([picture]);
  // The STORED selector goes by this attribute, so the later pass over the whole fragment can't
  // match a drawn board.
  picture.removeAttribute('data-stored-src');
  // Only a picture that carries its data within itself is used. With any other address the result
  // is undefined, and the board is shown by its words instead.
  return picture.src.startsWith('data:') ? picture : undefined;
}
