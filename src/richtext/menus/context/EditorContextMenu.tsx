/*
 * Draws the menu of a right click as a fixed surface outside the editor and closes it again. A
 * request with the place of the click mounts it, menuSections picks the entries, and after each
 * render the surface is measured and moved to fit the text's container and the window. A press
 * elsewhere, Escape, a finished entry or a menu without entries leads to onClose, upon which the
 * owner has to clear the request.
 */
import { styled } from '@mui/material/styles';
import { Fragment, type RefObject, useEffect, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import { useStore } from '../../../store/useStore';
import { LAYERS } from '../../../theme/layers';
import { floatingPanelSurfaceSx } from '../../../ui/floatingPanel/floatingPanelSurfaceSx';
import { scrollbarSx } from '../../../ui/styles/scrollbars';
import { keepEvents } from '../../../utils/dom/keepEvents';
import { CONTEXT_MENU_WIDTH, FLOATING_MENU_MARGIN } from '../../editor/placeContextMenu';
import type { ContextMenuRequest } from '../../editor/useContextMenuRequest';
import { logClipboardFailure } from '../copyText';
import { type EditorMenuProps, keepFocus } from '../FloatingMenu';
import { EditorMenuCaption, EditorMenuDivider, EditorMenuItem } from '../menuRows';
import { type MenuContext, type MenuEntry, menuSections } from './menuSections';

interface ContextMenuProps<Request> extends EditorMenuProps, MenuContext {
  readonly menu: Request;
  readonly onClose: () => void;
}

/** What a right click in the text opens. */
export function EditorContextMenu({ menu, ...props }: ContextMenuProps<ContextMenuRequest | null>) {
  // OpenMenu is mounted only while there is a request, so its listeners on the window don't
  // outlive the menu.
  return menu && <OpenMenu menu={menu} {...props} />;
}

function OpenMenu({ menu, containerRef, onClose, ...context }: ContextMenuProps<ContextMenuRequest>) {
  const chosen = useStore((state) => state.contextMenuItems);
  const sections = menuSections(context, chosen);
  const menuRef = useRef<HTMLDivElement>(null);
  useDismissal(menuRef, onClose);
  useLayoutEffect(() => {
    // With no sections nothing is drawn and the ref stays empty. Closing here clears the request,
    // which would otherwise stay open unseen. Without a list of dependencies this runs after each
    // render, so a menu whose entries changed is placed anew.
    if (!menuRef.current) onClose();
    else if (containerRef.current) shiftInto(menuRef.current, menu, containerRef.current);
  });
  // Stands below the hooks, which must run in the same order on each render.
  if (sections.length === 0) return null;

  // After a failure the menu stays, which tells that nothing was done.
  const choose = (run: MenuEntry['run']) => Promise.resolve(run()).then(onClose, logClipboardFailure);
  return createPortal(
    <Surface
      {...keepEvents}
      ref={menuRef}
      role="menu"
      data-editor-context-menu
      style={menu}
      onMouseDown={keepFocus}
      onContextMenu={(event) => event.preventDefault()}
    >
      {sections.map(({ caption, entries }, index) => (
        <Fragment key={caption}>
          {index > 0 && <EditorMenuDivider />}
          {caption && <EditorMenuCaption>{caption}</EditorMenuCaption>}
          {entries.map(({ item: _item, label, run, ...look }) => (
            <EditorMenuItem key={label} {...look} onClick={() => choose(run)}>
              {label}
            </EditorMenuItem>
          ))}
        </Fragment>
      ))}
    </Surface>,
    // Inside a frosted pane "fixed" would be measured from the pane.
    document.fullscreenElement ?? document.body,
  );
}

function useDismissal(menuRef: RefObject<HTMLElement | null>, onClose: () => void): void {
  useEffect(() => {
    // Any button counts, and a press within the menu is left to its entries.
    const press = ({ target }: MouseEvent) => {
      if (!(target instanceof Node && menuRef.current?.contains(target))) onClose();
    };
    const hearKey = (event: KeyboardEvent) => {
      if (event.key !== 'Escape') return;
      // A dialog around the editor stays open.
      event.stopPropagation();
      onClose();
    };
    // One abort removes both listeners. They hear the capture phase on the window, hence before
    // the elements below, which might stop the event.
    const listening = new AbortController();
    window.addEventListener('mousedown', press, { capture: true, signal: listening.signal });
    window.addEventListener('keydown', hearKey, { capture: true, signal: listening.signal });
    return () => listening.abort();
  }, [menuRef, onClose]);
}

/** The place was chosen before the menu's height was known. */
function shiftInto(menu: HTMLElement, { left, top }: ContextMenuRequest, container: HTMLElement): void {
  const box = container.getBoundingClientRect();
  // Gives the way to move, 0 where the menu fits. With a margin of 8, a menu 200 wide at 700 in a
  // container from 0 to 800 gets 800 - 8 - 200 - 700 = -108 and ends at 792. If it is too large
  // for both edges, the start wins through the outer max.
  const shift = (at: number, size: number, start: number, end: number) =>
    Math.max(start + FLOATING_MENU_MARGIN - at, Math.min(0, end - FLOATING_MENU_MARGIN - size - at));
  const x = shift(left, menu.offsetWidth, box.left, box.right);
  // In a note's smallest window the menu is higher than the text.
  const lowest = innerHeight - FLOATING_MENU_MARGIN - menu.offsetHeight - top;
  // The window's lower edge outranks the container's upper one. With lowest at -208 and the
  // container asking for -92, the menu moves up by 208 and may cover what lies above the text.
  const y = Math.min(lowest, shift(top, menu.offsetHeight, box.top, box.bottom));
  // Set apart from left and top, which stay those of the request. The next run therefore reckons
  // from the same place, and shifts don't add up.
  menu.style.translate = `${x}px ${y}px`;
}

const Surface = styled('div')(({ theme }) => ({
  ...floatingPanelSurfaceSx(theme),
  ...scrollbarSx,
  position: 'fixed',
  zIndex: LAYERS.textContextMenu,
  width: CONTEXT_MENU_WIDTH,
  padding: 4,
  overflowY: 'auto',
  scrollbarGutter: 'auto',
  overscrollBehavior: 'contain',
  userSelect: 'none',
}));
