/*
 * Draws an image node as a picture, an audio player or an attachment card, chosen by its src.
 * Recordings and pictures first need an address that can be loaded, and a picture without one
 * shows a placeholder. The three share one context menu, whose items are built when it opens. A
 * transcript from the player goes below the node, or to the LateTranscripts context when the node
 * has no place in an editor any more.
 */
import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { type MouseEvent, useCallback, useContext, useState } from 'react';
import { toPageAddress } from '../../../../common/addresses';
import { findImageRoom, reserveRoom } from '../../../markdown/preview/storedFiles/imageRoom';
import { ImageLightbox } from '../../../ui/lightbox/ImageLightbox';
import { ItemContextMenu } from '../../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../../ui/menus/useContextMenu';
import { textAttribute } from '../../schema/attributes';
import type { NoteImageOptions } from '../../schema/image';
import { AttachmentCard } from './AttachmentCard';
import { AudioPlayerView } from './AudioPlayerView';
import { insertTranscript } from './insertTranscript';
import { LateTranscripts } from './lateTranscripts';
import { mediaMenuItems } from './mediaMenuItems';
import { kindOfSource, useLateFile, useMediaAddress } from './mediaSource';

/** A picture, the player of a recording, or the card of an attached file. */
export function ImageNodeView({ node, editor, extension, getPos, deleteNode }: ReactNodeViewProps) {
  const src = textAttribute(node, 'src');
  const alt = textAttribute(node, 'alt');
  const kind = kindOfSource(src);
  const address = useMediaAddress(src, kind);
  const url = address && toPageAddress(address);
  const [fileKey, lateFile] = useLateFile(src);
  const [isEnlarged, setIsEnlarged] = useState(false);
  const [menu, openMenu] = useContextMenu();
  const writeLate = useContext(LateTranscripts);
  // Kept the same while src stays, since React detaches and attaches a ref again whenever its
  // callback changes. The call with null on detaching has nothing to reserve.
  const reserve = useCallback(
    (image: HTMLImageElement | null) => {
      if (image) reserveRoom(image, src);
    },
    [src],
  );

  const enlarge = () => setIsEnlarged(true);
  const remove = () => {
    deleteNode();
    editor.view.focus();
  };
  const onContextMenu = (event: MouseEvent) => {
    event.preventDefault();
    const at = { x: event.clientX + 2, y: event.clientY - 6 };
    const { noteId }: NoteImageOptions = extension.options;
    openMenu(at, mediaMenuItems({ kind, src, alt, noteId, url, enlarge, remove }));
  };
  const insertBelow = (text: string) => {
    // A destroyed editor isn't asked for the position. Both cases end up as undefined.
    const position = editor.isDestroyed ? undefined : getPos();
    if (position === undefined) {
      // The recording is named by the src in the note, not by the address it was loaded from.
      writeLate({ text, recording: src });
      return;
    }
    // The position lies in front of the node, so its size is added: a node of size 1 at 0 gets its
    // transcript at 1.
    insertTranscript(editor, position + node.nodeSize, text);
    // Text fields and editable content match `:read-write`. Whoever is typing in one, here or
    // elsewhere, keeps the focus.
    if (!document.activeElement?.matches(':read-write')) editor.commands.focus();
  };

  return (
    <NodeViewWrapper className="media-node" data-drag-handle="" data-bookmark-key={src}>
      {kind === 'attachment' && <AttachmentCard {...{ src, alt, onContextMenu }} />}
      {kind === 'audio' && address && (
        <AudioPlayerView
          key={address}
          src={address}
          onTranscribed={insertBelow}
          onContextMenu={onContextMenu}
        />
      )}
      {kind === 'picture' && url && (
        <img
          key={fileKey}
          {...lateFile}
          ref={reserve}
          src={url}
          alt={alt}
          title={textAttribute(node, 'title') || undefined}
          draggable={false}
          onDoubleClick={enlarge}
          onContextMenu={onContextMenu}
        />
      )}
      {kind === 'picture' && src && !url && (
        <div className="media-loading" style={findImageRoom(src)}>
          图片加载中...
        </div>
      )}
      {menu.items.length > 0 && <ItemContextMenu {...menu} />}
      {isEnlarged && <ImageLightbox src={url} onClose={() => setIsEnlarged(false)} />}
    </NodeViewWrapper>
  );
}
