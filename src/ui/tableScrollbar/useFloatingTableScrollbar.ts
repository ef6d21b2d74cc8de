/*
 * Watches a container for wide tables and keeps a floating scrollbar for each one that `placeBar`
 * finds a place for. Scrolling, resizing and changes in the container don't act at once: they go
 * through `schedule`, which asks for one frame, and `update` then measures the tables, moves or
 * creates bars and removes those no longer needed. The bars live in a host element on the body,
 * made when watching starts and removed when it ends.
 */
import { type RefObject, useEffect, useState } from 'react';
import { LAYERS } from '../../theme/layers';
import { windowSize } from '../../utils/dom/windowSize';
import { placeBar } from './barPlace';
import { FloatingBar } from './FloatingBar';

interface FloatingTableScrollbarOptions {
  readonly selector?: string;
}

/** Gives wide tables whose own scrollbar lies below the window a copy of it at the window's bottom edge. */
export function useFloatingTableScrollbar(
  containerRef: RefObject<HTMLElement | null>,
  { selector = '.tableWrapper' }: FloatingTableScrollbarOptions = {},
): void {
  // Kept as state because a changed ref draws nothing. Setting the same element again changes
  // nothing, so the effect without dependencies below does not loop.
  const [container, setContainer] = useState<HTMLElement | null>(null);
  // A view may show its container later than itself, or another one: only its drawing tells.
  useEffect(() => setContainer(containerRef.current));
  // Another container or selector first runs the cleanup of the old `keepBars`, so two hosts from
  // one hook never stand side by side.
  useEffect(() => (container ? keepBars(container, selector) : undefined), [container, selector]);
}

/** Returns how to take everything away again. */
function keepBars(container: HTMLElement, selector: string): () => void {
  const host = createHost();
  const bars = new WeakMap<HTMLElement, FloatingBar>();
  // A WeakMap can't be walked through, so this set remembers which tables the last update gave a
  // bar.
  let tablesWithBar = new Set<HTMLElement>();
  let frame: number | null = null;

  const removeBar = (table: HTMLElement) => {
    bars.get(table)?.remove();
    bars.delete(table);
  };
  const update = () => {
    // Cleared first, so that a change that comes after this point can ask for a new frame.
    frame = null;
    const tables = Array.from(container.querySelectorAll<HTMLElement>(selector));
    // All are measured before a bar is written, so that the browser lays the page out once.
    const places = tables.map((table) => placeBar(measure(table), windowSize()));
    const next = new Set<HTMLElement>();
    for (const [index, table] of tables.entries()) {
      const place = places[index];
      // `places` has the same order as `tables`. A table without a place stays out of `next` and
      // loses its bar below.
      if (!place) continue;
      const bar = bars.get(table) ?? new FloatingBar(table, host);
      bars.set(table, bar);
      bar.moveTo(place);
      next.add(table);
    }
    // This also catches tables that have left the container, since the query no longer finds them.
    for (const table of tablesWithBar) if (!next.has(table)) removeBar(table);
    tablesWithBar = next;
  };
  const schedule = () => {
    // Ten scroll events before the next frame still make one update: `frame` is set by the first
    // and left alone by the others.
    frame ??= requestAnimationFrame(update);
  };

  const listeners = new AbortController();
  const { signal } = listeners;
  // Scroll events of inner elements don't bubble, but the window sees them while capturing, so
  // scrolling panes around the table count too.
  window.addEventListener('scroll', schedule, { capture: true, passive: true, signal });
  window.addEventListener('resize', schedule, { signal });
  const sizes = new ResizeObserver(schedule);
  sizes.observe(container);
  const changes = new MutationObserver(schedule);
  // Covers tables that come, go or change their content without the container changing its size.
  changes.observe(container, { childList: true, attributes: true, characterData: true, subtree: true });
  schedule();

  return () => {
    listeners.abort();
    sizes.disconnect();
    changes.disconnect();
    // An update still waiting would otherwise put new bars into a host that is already gone.
    if (frame !== null) cancelAnimationFrame(frame);
    for (const table of tablesWithBar) removeBar(table);
    host.remove();
  };
}

const HOST = 'data-floating-table-scrollbar-host';

/** Slim and without arrows, like the scrollbars of editors. */
const BAR_STYLE = `
  [${HOST}] ::-webkit-scrollbar { height: 12px; background: transparent; }
  [${HOST}] ::-webkit-scrollbar-button { display: none; }
  [${HOST}] ::-webkit-scrollbar-thumb {
    min-width: 44px; border: 3px solid transparent; border-radius: 999px;
    background: rgba(120, 120, 128, 0.45) padding-box;
  }
  [${HOST}] ::-webkit-scrollbar-thumb:hover { background-color: rgba(120, 120, 128, 0.65); }`;

function createHost(): HTMLElement {
  const host = document.createElement('div');
  host.setAttribute(HOST, '');
  const style = document.createElement('style');
  style.textContent = BAR_STYLE;
  host.append(style);
  // The host spans the window's whole bottom edge, so it must let clicks through to the page
  // beneath.
  Object.assign(host.style, {
    position: 'fixed',
    left: '0',
    right: '0',
    bottom: '0',
    zIndex: String(LAYERS.tableScrollbar),
    pointerEvents: 'none',
  });
  document.body.append(host);
  return host;
}

/**
 * The rectangle is relative to the window, as is the fixed host, so scroll offsets need no adding.
 */
function measure(table: HTMLElement) {
  const { left, top, bottom, width } = table.getBoundingClientRect();
  return { left, top, bottom, width, clientWidth: table.clientWidth, scrollWidth: table.scrollWidth };
}
