import { clickThroughActive, surfaceAlpha } from '../../../common/desktopCardLook';
import type {
  DesktopCard,
  DesktopCardAppearance,
  DesktopCardLayer,
} from '../../../common/types/widgets/desktopCard';
import type { DesktopWindow, Shell } from '../../shell';
import type { WindowManager } from '../windows/WindowManager';
import { ClickThrough } from './ClickThrough';
import { visibleBounds } from './cardPlaces';
import { OpenCard, type OpenCardListener } from './OpenCard';

export type CardWindowMaker = Pick<WindowManager, 'widgetWindows' | 'createWidgetWindow'>;

interface Opening {
  readonly inactive: boolean;
  readonly pinnedCount: number;
  /** Asked again when the page stands: it may have changed meanwhile. */
  readonly getAppearance: () => DesktopCardAppearance;
  readonly listener: OpenCardListener;
}

/** The windows of the cards on the desktop. The plain window of a widget shares their keys, but is none of them. */
export class CardWindows {
  readonly clickThrough: ClickThrough;
  private readonly cards = new Map<string, OpenCard>();

  constructor(
    private readonly maker: CardWindowMaker,
    private readonly shell: Shell,
  ) {
    this.clickThrough = new ClickThrough(shell.screen);
  }

  get all(): ReadonlyMap<string, OpenCard> {
    return this.cards;
  }

  /** Any window with the key, also a plain one or one that still loads. */
  find(key: string): DesktopWindow | undefined {
    return this.maker.widgetWindows.get(key);
  }

  async open(card: DesktopCard, { inactive, pinnedCount, getAppearance, listener }: Opening): Promise<void> {
    const { key, cardId, size, layer } = card;
    const opening = this.maker.createWidgetWindow(key, {
      cardId,
      size,
      bounds: visibleBounds(card, this.shell.screen, pinnedCount),
      alwaysOnTop: layer === 'top',
      layer,
      desktop: true,
      inactive,
      appearance: getAppearance(),
    });
    const window = this.find(key);
    if ('reused' in (await opening) || !window || window.isDestroyed()) return;

    const open = new OpenCard(window, listener);
    this.cards.set(key, open);
    window.on('closed', () => {
      this.cards.delete(key);
      this.clickThrough.forget(window);
    });
    if (this.shell.program.platform === 'darwin') window.setVisibleOnAllWorkspaces(true);
    window.setStayOnDesktop(true);
    this.applyAppearance(window, getAppearance());
    if (!card.bounds) open.saveBounds();
  }

  /** Over when the window has gone: until then it would be handed back in place of a new one. */
  async closeToReopen(key: string): Promise<void> {
    const window = this.find(key);
    if (!window) return;
    this.cards.get(key)?.markReplaced();
    const closed = new Promise<void>((resolve) => window.once('closed', resolve));
    window.close();
    await closed;
  }

  applyLayer(key: string, layer: DesktopCardLayer): void {
    this.find(key)?.setAlwaysOnTop(layer === 'top');
  }

  applyAppearance(window: DesktopWindow, appearance: DesktopCardAppearance): void {
    // A page can't be see-through, only a whole window; and that only under a compositor.
    window.setOpacity(surfaceAlpha(appearance));
    this.clickThrough.apply(window, clickThroughActive(appearance));
  }
}
