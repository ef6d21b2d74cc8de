/*
 * Joins the schema's nodes for formulas, images, code and embeds with the views that draw them in
 * the editor. Extending a node yields a new extension, so the schema's own ones stay as they are.
 * The noteId is handed to the image alone, whose context menu reads it from the options.
 */
import type { AnyExtension } from '@tiptap/core';
import { Plugin } from '@tiptap/pm/state';
import { ReactNodeViewRenderer } from '@tiptap/react';
import { NoteCodeBlock } from '../schema/codeBlock';
import { WidgetEmbed } from '../schema/embeds';
import { NoteImage, type NoteImageOptions } from '../schema/image';
import { BlockMath, InlineMath } from '../schema/math';
import { CodeBlockView } from './code/CodeBlockView';
import { codeColors } from './code/codeColors';
import { MathNodeView } from './math/MathNodeView';
import { ImageNodeView } from './media/ImageNodeView';
import { whiteboardEmbedExtension } from './whiteboard/whiteboardEmbedExtension';
import { WidgetEmbedView } from './widget/WidgetEmbedView';

/** The nodes that are more than their HTML. */
export function viewExtensions(noteId: NoteImageOptions['noteId']): AnyExtension[] {
  return [
    InlineMath.extend({ addNodeView: () => ReactNodeViewRenderer(MathNodeView) }),
    BlockMath.extend({ addNodeView: () => ReactNodeViewRenderer(MathNodeView) }),
    NoteImage.extend({
      addNodeView: () => ReactNodeViewRenderer(ImageNodeView),
      // ProseMirror prefers a node view given to the editor view itself over one from a plugin, so
      // this one is used only once the other is gone.
      addProseMirrorPlugins: () => [new Plugin({ props: { nodeViews: { image: emptyView } } })],
    }).configure({ noteId }),
    NoteCodeBlock.extend({
      addNodeView: () => ReactNodeViewRenderer(CodeBlockView),
      // An extended method takes the place of the inherited one, so this is the one plugin the
      // node brings.
      addProseMirrorPlugins: () => [codeColors()],
    }),
    whiteboardEmbedExtension,
    WidgetEmbed.extend({ addNodeView: () => ReactNodeViewRenderer(WidgetEmbedView) }),
  ];
}

/** A closing editor loses its views. A picture would then be drawn with an address that the browser can't load. */
function emptyView() {
  return { dom: document.createElement('div') };
}
