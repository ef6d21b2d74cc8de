import type { DesktopCardAppearance } from '../../../common/types/widgets/desktopCard';
import type { DesktopWindow, Shell, WindowOptions } from '../../shell';
import { type CardWindowOptions, cardBounds, cardQuery, MIN_CARD_WIDTH } from './cardWindow';
import { requirePage, type WindowRegistry } from './WindowRegistry';

export type OpenedWindow = { readonly windowId: string } | { readonly reused: true };

/** Gives the cards on the desktop a see-through ground, where the system has one. */
export interface DesktopCardGlass {
  options(appearance: Partial<DesktopCardAppearance>): Partial<WindowOptions>;
  /** Called once the page of a card stands. */
  attach(window: DesktopWindow, appearance: Partial<DesktopCardAppearance>): void;
}

/** Widgets and home cards in small windows, one for each key. */
export class WidgetWindows {
  /** By instance id or, for a home card, by the key of the card. */
  readonly windows = new Map<string, DesktopWindow>();

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Shell,
    private readonly glass?: DesktopCardGlass,
  ) {}

  glassOptions(appearance: Partial<DesktopCardAppearance> = {}): Partial<WindowOptions> {
    return this.glass?.options(appearance) ?? {};
  }

  async open(key: string, options: CardWindowOptions): Promise<OpenedWindow> {
    if (typeof key !== 'string' || !key) throw new Error('缺少实例 id');
    const existing = this.windows.get(key);
    if (existing) {
      existing.show();
      existing.focus();
      return { reused: true };
    }
    const { windowId, window } = this.create(key, options);
    await requirePage(window);
    return { windowId };
  }

  private create(key: string, options: CardWindowOptions) {
    const { alwaysOnTop = true, desktop = false, inactive = false, appearance = {} } = options;
    const glass = desktop ? this.glassOptions(appearance) : {};
    const windowId = this.registry.makeId(`widget-${key}`);
    const window = this.registry.add(windowId, {
      ...cardBounds(options),
      minWidth: MIN_CARD_WIDTH,
      minHeight: 80,
      alwaysOnTop,
      skipTaskbar: desktop,
      maximizable: false,
      // There a window that is both transparent and resizable loses its shape.
      resizable: !(this.shell.program.platform === 'win32' && glass.transparent),
      icon: this.registry.programIcon,
      ...glass,
      query: cardQuery(key, options),
    });

    this.windows.set(key, window);
    window.on('closed', () => {
      if (this.windows.get(key) === window) this.windows.delete(key);
    });
    this.registry.reloadAfterCrash(windowId, window);
    window.once('ready-to-show', () => (inactive ? window.showWithoutFocus() : window.show()));
    if (desktop) window.once('loaded', () => this.glass?.attach(window, appearance));
    return { windowId, window };
  }
}
