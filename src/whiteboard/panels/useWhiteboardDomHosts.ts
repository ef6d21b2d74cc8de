/*
 * Looks up the elements for the editor's controls again, at most once per frame, whenever nodes
 * change or a right click comes, and hands them out as state. The same search fits an open context
 * menu into the container and puts a host element at its top.
 */
import { useEffect, useState } from 'react';
import { clamp } from '../../utils/clamp';
import type { Point } from '../../utils/diagrams/elements/types';
import { findPart } from './componentParts';
import { EDGE, keepInside, moveTo } from './keepInside';
import { oncePerFrame } from './oncePerFrame';

type Hosts = Readonly<Partial<Record<'toolbar' | 'zoom' | 'properties' | 'contextMenu', HTMLElement | null>>>;

/** The places inside the drawing component where the editor's own controls go. They come and go with its layout. */
export function useWhiteboardDomHosts(container: HTMLElement): Hosts {
  const [hosts, setHosts] = useState<Hosts>({});
  useEffect(() => {
    let rightClick: Point | undefined;
    const search = oncePerFrame(() => {
      const found = {
        toolbar: findPart(container, 'tools'),
        zoom: findPart(container, 'zoom'),
        properties: findPart(container, 'properties'),
        contextMenu: prepareContextMenu(container, rightClick),
      };
      // Answering the known object spares a render when the elements are the same.
      setHosts((known) => (isSame(known, found) ? known : found));
    });
    const rememberClick = ({ clientX, clientY }: MouseEvent) => {
      // Counts from the window, as moveTo does.
      rightClick = { x: clientX, y: clientY };
      search.request();
    };
    const observer = new MutationObserver(search.request);
    observer.observe(container, { childList: true, subtree: true });
    container.addEventListener('contextmenu', rememberClick, true);
    search.request();
    return () => {
      observer.disconnect();
      container.removeEventListener('contextmenu', rememberClick, true);
      search.cancel();
    };
  }, [container]);
  return hosts;
}

/**
 * Compares by position, so both objects need the same order of keys. The empty first state differs
 * even from a null, so the first search is stored.
 */
function isSame(known: Hosts, found: Hosts): boolean {
  const before = Object.values(known);
  return Object.values(found).every((host, index) => host === before[index]);
}

/** Keeps an open menu inside the container, and answers the place for an entry at its top. */
function prepareContextMenu(container: HTMLElement, rightClick: Point | undefined): HTMLElement | null {
  const menu = findPart(container, 'contextMenu');
  const frame = menu?.parentElement;
  if (!menu || !frame) return null;
  const host = menu.querySelector<HTMLElement>('[data-board-menu-host]') ?? document.createElement('li');
  host.dataset.boardMenuHost = '';
  // Prepending without this check would change the nodes at each search, and the observer would
  // request the next one without end.
  if (menu.firstChild !== host) menu.prepend(host);

  const room = container.getBoundingClientRect();
  // A container 500 high gives 484px, one of 900 stops at 560px.
  const maxHeight = `${clamp(room.height - 2 * EDGE, 160, 560)}px`;
  Object.assign(menu.style, { maxHeight, overflowY: 'auto', overscrollBehavior: 'contain' });
  Object.assign(frame.style, { maxHeight, height: 'auto', overflow: 'visible' });
  // The component has scrolled itself to where the menu stood first.
  findPart(container, 'root')?.scrollTo(0, 0);
  // Comes after the new heights and the scrolling, since it measures the frame. Until a right
  // click is known, the menu's own place is the wanted one.
  moveTo(frame, (box) => keepInside(rightClick ?? box, box, room));
  return host;
}
