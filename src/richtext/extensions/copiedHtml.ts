import { Extension } from '@tiptap/core';
import { DOMSerializer, type Node, type Slice } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';
import type { EditorView } from '@tiptap/pm/view';
import { embedPictures } from '../../markdown/paste/pictures/embedPictures';
import { findCutEnds, noteCutEnds, WHOLE_LINES } from '../paste/cutEnds';

const STORED = 'img[data-stored-src^="images/"]';

/** An empty paragraph gets a line break, without which other programs show none. */
export const copiedHtml = Extension.create({
  name: 'copiedHtml',
  addProseMirrorPlugins() {
    const { schema } = this.editor;
    const nodes = DOMSerializer.nodesFromSchema(schema);
    const paragraph = (node: Node) =>
      (node.childCount > 0 && nodes.paragraph?.(node)) || (['p', ['br']] as const);
    const serializer = new ClipboardSerializer(
      { ...nodes, paragraph },
      DOMSerializer.marksFromSchema(schema),
    );
    const noteSlice = (slice: Slice, { state }: EditorView) => {
      serializer.cutEnds = findCutEnds(slice, state.selection);
      return slice;
    };
    return [new Plugin({ props: { clipboardSerializer: serializer, transformCopied: noteSlice } })];
  },
});

class ClipboardSerializer extends DOMSerializer {
  cutEnds = WHOLE_LINES;

  override serializeFragment(...[fragment, options, target]: Parameters<DOMSerializer['serializeFragment']>) {
    const copied = super.serializeFragment(fragment, options, target);
    // Without a target it is all that is copied, and not the inside of one of its nodes.
    if (copied instanceof DocumentFragment) {
      embedPictures(copied.querySelectorAll(STORED));
      noteCutEnds(copied, this.cutEnds);
    }
    return copied;
  }
}
