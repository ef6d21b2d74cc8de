/*
 * Joins the parts of an embedded board: one embed state feeds the header, the body and the context
 * menu, so what one of them changes shows in the others. A warning takes the place of the body
 * once the note is known to be missing. The header and the menu stay, so an editable text still
 * offers to remove the reference.
 */
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import { NodeViewWrapper, type ReactNodeViewProps } from '@tiptap/react';
import { type MouseEvent, useRef } from 'react';
import { ItemContextMenu } from '../../../ui/menus/ItemContextMenu';
import { useContextMenu } from '../../../ui/menus/useContextMenu';
import { embedFrameSx } from '../embedSx';
import { EmbedBody } from './EmbedBody';
import { EmbedHeader } from './EmbedHeader';
import { EMBED_MENU_PAPER, embedMenuItems, placeEmbedMenu } from './embedMenu';
import { useEmbedState } from './useEmbedState';
import { useHasComeNear } from './useHasComeNear';

/** A whiteboard in the text of another note. What is drawn here is saved in the whiteboard's own note. */
export function WhiteboardEmbedView(props: ReactNodeViewProps) {
  const frame = useRef<HTMLDivElement>(null);
  const embed = useEmbedState(props);
  // This doesn't go back to false, so scrolling away leaves a mounted board in place.
  const isNear = useHasComeNear(frame);
  const [menu, openMenu] = useContextMenu();
  // The items are built at the moment of the click, from the embed state of the latest render.
  const onMenu = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    openMenu(placeEmbedMenu(event), embedMenuItems(embed));
  };

  return (
    <NodeViewWrapper data-type="whiteboard-embed" data-reference={embed.reference}>
      <Box ref={frame} sx={embedFrameSx(embed.isEditing || props.selected)}>
        <EmbedHeader embed={embed} onMenu={onMenu} />
        {embed.isMissing ? (
          <Alert severity="warning" onContextMenu={onMenu} sx={{ margin: 1.5 }}>
            原画布已删除或尚未同步
          </Alert>
        ) : (
          <EmbedBody embed={embed} isMounted={isNear || embed.isEditing} onMenu={onMenu} />
        )}
      </Box>
      <ItemContextMenu {...menu} paperProps={EMBED_MENU_PAPER} />
    </NodeViewWrapper>
  );
}
