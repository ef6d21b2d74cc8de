/*
 * Gathers what can change the layout (presses, focus, resizing, new nodes, changes of the scene)
 * into one run of place per frame. That run looks up the present panel, fits the pop-ups and the
 * link, and moves the panel last, which waits while a control is pressed or the panel has the
 * focus. Elements are measured in window pixels, but choosePanelCorner counts from the container,
 * so placePanel converts. What start answers lets go of listeners and observers.
 */
import type { DrawingComponent } from '../../utils/whiteboards/drawingComponent';
import type { DrawingApi } from '../scene/componentScene';
import { BOTTOM_ROOM, choosePanelCorner, type PanelSide } from './choosePanelCorner';
import { findPart, PARTS } from './componentParts';
import { type Box, EDGE, moveTo, placePopUp } from './keepInside';
import { oncePerFrame } from './oncePerFrame';

const MIN_HEIGHT = 80;
/** With "more" open, so that it doesn't change sides then. */
const ARROW_ENDS_HEIGHT = 155;
const CONTROLS = `${PARTS.properties}, ${PARTS.popUp}, .popover, .color-picker-container, .Dialog`;

/** Keeps the properties panel off the selection, and the component's pop-ups inside the container. */
export class PanelPlacement {
  private readonly frame = oncePerFrame(() => this.place());
  /**
   * Field initialisers run in order, so this must stay below frame.
   */
  private readonly sizes = new ResizeObserver(this.frame.request);
  private panel: HTMLElement | null = null;
  private side: PanelSide = 'left-top';
  /** A control must not move away under the pointer. */
  private isPressed = false;

  constructor(
    private readonly component: DrawingComponent,
    private readonly api: DrawingApi,
    private readonly container: HTMLElement,
  ) {}

  /** Answers how to end it. */
  start(): () => void {
    const { container } = this;
    const { request } = this.frame;
    const listening = new AbortController();
    const options = { capture: true, signal: listening.signal };
    const press = (isPressed: boolean) => {
      this.isPressed = isPressed;
      request();
    };
    const isControl = (target: unknown) => target instanceof Element && target.closest(CONTROLS) !== null;
    container.addEventListener('pointerdown', ({ target }) => press(isControl(target)), options);
    // The panel stays put while it holds the focus, so losing that makes up for a skipped
    // placement.
    container.addEventListener('focusout', request, options);
    // On the window, because the pointer may be released outside the container.
    window.addEventListener('pointerup', () => press(false), options);
    window.addEventListener('resize', request, options);
    const tree = new MutationObserver(request);
    // Attributes aren't observed, so the styles that place writes don't request it again through
    // here.
    tree.observe(container, { childList: true, subtree: true });
    // A ResizeObserver reports a first size by itself, which brings the first placement.
    this.sizes.observe(container);
    const unsubscribe = this.api.onChange(request);
    return () => {
      listening.abort();
      tree.disconnect();
      this.sizes.disconnect();
      unsubscribe();
      this.frame.cancel();
    };
  }

  private place(): void {
    // Comes first, because containPopUp reads this.panel.
    const panel = this.watchPanel();
    const room = this.container.getBoundingClientRect();
    for (const popUp of this.container.querySelectorAll<HTMLElement>(PARTS.popUp))
      this.containPopUp(popUp, room);
    this.showWholeLink(room);
    // Opened in the narrow layout, it would count as open in the wide one, too, and keep back the links.
    if (panel?.matches('.App-menu__left') && this.api.getAppState().openMenu === 'shape')
      this.api.updateScene({ appState: { openMenu: null } });
    if (!panel || this.isPressed || panel.contains(document.activeElement)) return;
    if (room.width > 0 && room.height > 0 && panel.offsetWidth > 0) this.placePanel(panel, room);
  }

  private watchPanel(): HTMLElement | null {
    const panel = findPart(this.container, 'properties');
    if (panel === this.panel) return panel;
    if (this.panel) this.sizes.unobserve(this.panel);
    if (panel) this.sizes.observe(panel);
    this.panel = panel;
    return panel;
  }

  private containPopUp(popUp: HTMLElement, board: DOMRect): void {
    const content = popUp.firstElementChild;
    if (!(content instanceof HTMLElement) || popUp.offsetWidth === 0) return;
    this.sizes.observe(popUp);
    const panel = this.panel?.getBoundingClientRect();
    // The panel's own edges would cut off the list of arrow ends.
    const [room, beside] = panel && this.panel?.contains(popUp) ? [panel] : [board, panel];
    // Must be set before moveTo measures the pop-up, whose height depends on it.
    const maxHeight = Math.max(MIN_HEIGHT, room.height - 2 * EDGE);
    content.style.maxHeight = `${maxHeight}px`;
    content.style.overflowY = content.scrollHeight > maxHeight ? 'auto' : '';
    const button = popUp.previousElementSibling?.getBoundingClientRect();
    moveTo(popUp, (own) => {
      // Pushed up over its button, the list would take the click that is to close it.
      const isBelow = button && !beside && own.y > button.top;
      // Mirrors the list about its button and keeps the gap. With the button from 500 to 530, a
      // list 60 high at 538 and the room ending at 640, 538 + 155 = 693 passes 632. So y becomes
      // 500 + 530 - 538 - 60 = 432, and the list ends at 492, again 8 away.
      const y =
        isBelow && own.y + ARROW_ENDS_HEIGHT > room.bottom - EDGE
          ? button.top + button.bottom - own.y - own.height
          : own.y;
      return placePopUp({ ...own, y }, room, beside);
    });
  }

  /** Moved away from its shape, it would hide before the pointer is there. */
  private showWholeLink(room: DOMRect): void {
    const link = findPart(this.container, 'link');
    if (!link) return;
    const { left, right } = link.getBoundingClientRect();
    // Padding moves the content in and leaves the link where it is: if the room starts at 0 and
    // the link at -20, the left side gets 0 + 8 + 20 = 28 pixels.
    link.style.paddingLeft = `${Math.max(5, room.left + EDGE - left)}px`;
    link.style.paddingRight = `${Math.max(5, right + EDGE - room.right)}px`;
  }

  private placePanel(panel: HTMLElement, room: DOMRect): void {
    const barBottom = findPart(this.container, 'tools')?.getBoundingClientRect().bottom ?? room.top + 56;
    // A bar that ends 56 below the container's top gives 68, one that ends at 90 gives 102.
    const top = Math.max(68, barBottom - room.top + 12);
    panel.style.setProperty(
      '--board-panel-height',
      `${Math.max(MIN_HEIGHT, room.height - top - BOTTOM_ROOM)}px`,
    );
    const atRight = findPart(this.container, 'sidebar') ?? findPart(this.container, 'statistics');
    const sidebar = atRight?.getBoundingClientRect();

    moveTo(panel, (own) => {
      const corner = choosePanelCorner({
        width: room.width,
        height: room.height,
        panelWidth: own.width,
        panelHeight: own.height,
        top,
        selection: this.findSelection(),
        previous: this.side,
        rightInset: sidebar ? Math.max(0, room.right - sidebar.left) : 0,
      });
      // Goes back in as previous, so that a small gain doesn't move the panel. Without a selection
      // it falls back to left-top.
      this.side = corner.side;
      return { x: room.left + corner.left, y: room.top + corner.top };
    });
  }

  private findSelection(): Box | undefined {
    const { selectedElementIds, editingTextElement, scrollX, scrollY, zoom } = this.api.getAppState();
    // A text being written counts even when its id isn't among the selected ones.
    const selected = this.api
      .getSceneElements()
      .filter(({ id }) => selectedElementIds[id] || id === editingTextElement?.id);
    if (selected.length === 0) return undefined;
    const [left, top, right, bottom] = this.component.getCommonBounds(selected);
    // From the scene to pixels on the board: at zoom 2 and scrollX 50, a left edge of 100 becomes
    // 300, and a width of 40 becomes 80.
    return {
      x: (left + scrollX) * zoom.value,
      y: (top + scrollY) * zoom.value,
      width: (right - left) * zoom.value,
      height: (bottom - top) * zoom.value,
    };
  }
}
