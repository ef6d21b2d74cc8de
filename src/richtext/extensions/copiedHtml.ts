import { Extension } from '@tiptap/core';
import { DOMSerializer, type Node } from '@tiptap/pm/model';
import { Plugin } from '@tiptap/pm/state';

/** An empty paragraph gets a line break, without which other programs show none. */
export const copiedHtml = Extension.create({
  name: 'copiedHtml',
  addProseMirrorPlugins() {
    const { schema } = this.editor;
    const nodes = DOMSerializer.nodesFromSchema(schema);
    const paragraph = (node: Node) =>
      (node.childCount > 0 && nodes.paragraph?.(node)) || (['p', ['br']] as const);
    const serializer = new DOMSerializer({ ...nodes, paragraph }, DOMSerializer.marksFromSchema(schema));
    return [new Plugin({ props: { clipboardSerializer: serializer } })];
  },
});
