/*
 * Pins cards to the desktop and keeps two things in step: the list stored in the settings and the
 * windows that are open. Pinning turns a target into a key, stores the card and then opens its
 * window; the window reports moves and its end back, and these are written to the list. What an
 * end means depends on the quitting flag, so markQuitting has to be called before the windows
 * close. After a launch, restoreAll opens windows for the stored cards again.
 */
import { errorMessage } from '../../../common/errorMessage';
import {
  type DesktopCard,
  type DesktopCardAppearance,
  type DesktopCardLayer,
  type DesktopCardSettings,
  type DesktopCardSize,
  type DesktopCardTarget,
  type DesktopPinAnswer,
  isHomeCardId,
} from '../../../common/types/widgets/desktopCard';
import type { WidgetSize } from '../../../common/types/widgets/widget';
import { getInstance } from '../../dao/DatabaseManager';
import { type DesktopWindow, getShell, type Shell } from '../../shell';
import { errorCode } from '../../utils/codedError';
import type { WidgetService } from '../widgets/WidgetService';
import { readAppearance, writeAppearance } from './appearance';
import { type CardWindowMaker, CardWindows } from './CardWindows';
import { boundsForSize, resolveSize, scaleBounds } from './cardPlaces';
import type { CardEnd } from './OpenCard';
import { type CardSettings, cardKey, PinnedCards } from './PinnedCards';

interface Collaborators {
  readonly settings: CardSettings;
  readonly windowManager: CardWindowMaker;
  readonly widgets: Pick<WidgetService, 'getInstance'>;
  readonly shell?: Shell;
}

const RESTORE_KEY = 'desktop_widgets_restore';
const PUT_BACK_DELAY_MS = 2000;

/** Widgets and home cards that lie on the desktop. One that the user removes is forgotten; quitting keeps them all. */
export class DesktopWidgets {
  private readonly settings: CardSettings;
  private readonly widgets: Collaborators['widgets'];
  private readonly pinned: PinnedCards;
  private readonly windows: CardWindows;
  private readonly shell: Shell;
  /**
   * While this is set, a window's end changes nothing in the list and no card is put back.
   */
  private isQuitting = false;

  constructor({ settings, windowManager, widgets, shell = getShell() }: Collaborators) {
    this.shell = shell;
    this.settings = settings;
    this.widgets = widgets;
    this.pinned = new PinnedCards(settings);
    this.windows = new CardWindows(windowManager, shell);
  }

  list(): readonly DesktopCard[] {
    return this.pinned.list();
  }

  /** A card that is pinned already keeps its size, layer and place. */
  async pin(
    target: DesktopCardTarget,
    { size = 'compact' }: { readonly size?: DesktopCardSize } = {},
  ): Promise<DesktopPinAnswer> {
    const subject = await this.readTarget(target, size);
    const key = cardKey(subject);
    const window = this.windows.find(key);
    // Also true while the window still loads, so a second pin in quick succession doesn't open
    // another one.
    if (window) {
      window.show();
      window.focus();
      return { reused: true, key };
    }
    // Stored before the window opens, because the opening reports the first place of a card with
    // null bounds, and that needs an entry to go to.
    const card =
      this.pinned.find(key) ??
      this.pinned.add({ ...subject, layer: 'desktop', bounds: null, pinnedAt: Date.now() });
    await this.open(card, { inactive: false });
    return { pinned: true, size: card.size, key };
  }

  unpin(key: string): true {
    // Not left to the window's end, which is ignored while quitting and never comes for a card
    // without a window.
    this.pinned.remove(key);
    this.windows.find(key)?.close();
    return true;
  }

  setLayer(key: string, layer: DesktopCardLayer): DesktopCard | null {
    // The type holds only at compile time; without this check any value a caller sends would be
    // stored.
    if (layer !== 'desktop' && layer !== 'top') throw new Error('layer 只能是 desktop / top');
    const card = this.pinned.update(key, { layer });
    this.windows.applyLayer(key, layer);
    return card;
  }

  /** The size is part of a window's address, so the card gets a new window. */
  async setSize(key: string, wanted: DesktopCardSize): Promise<DesktopCard | null> {
    const card = this.pinned.find(key) ?? null;
    // Home cards have no instance and come back unchanged, an unknown key gives null.
    if (!card?.instanceId) return card;
    const size = resolveSize(wanted, (await this.findSizes(card.instanceId)) ?? []);
    // The window's own bounds, since a recent move may not be stored yet. Without a window the
    // stored ones stay.
    const bounds = this.windows.find(key)?.getBounds();
    const changed = this.pinned.update(key, { size, ...(bounds && { bounds: boundsForSize(bounds, size) }) });
    // The card may have been unpinned while its sizes were looked up. Opening it now would bring
    // it back.
    if (!changed) return null;
    // Marks the old window as replaced, so that its closing doesn't remove the card that is about
    // to reopen.
    await this.windows.closeToReopen(key);
    await this.open(changed, { inactive: true });
    return changed;
  }

  getAppearance(): DesktopCardAppearance {
    return readAppearance(this.settings);
  }

  setAppearance(changes: Partial<DesktopCardSettings> = {}): DesktopCardAppearance {
    const before = this.getAppearance();
    writeAppearance(this.settings, { ...before, ...changes });
    // Read again, because stored values can differ from the wanted ones: an opacity of -1 comes
    // back as 0.15.
    const appearance = this.getAppearance();
    // Covers the cards whose page stands. One that still loads asks for the appearance again when
    // it is ready.
    for (const [key, { window }] of this.windows.all) {
      if (appearance.scale !== before.scale) {
        // The bounds already contain the old scale, so only the ratio is applied: from 1.2 to 0.9
        // it is 0.75.
        const bounds = scaleBounds(window.getBounds(), appearance.scale / before.scale);
        window.setBounds({ width: bounds.width });
        this.pinned.update(key, { bounds });
      }
      this.windows.applyAppearance(window, appearance);
      window.send('widget:desktop-appearance', appearance);
    }
    return appearance;
  }

  setMouseCapture(window: DesktopWindow, capture: boolean): boolean {
    return this.windows.clickThrough.capture(window, capture);
  }

  getRestoreOnLaunch(): boolean {
    const value = this.settings.get(RESTORE_KEY)?.value;
    // On unless switched off: a missing setting counts as true, and the text 'false' as false.
    return value !== false && value !== 'false';
  }

  setRestoreOnLaunch(enabled: boolean): boolean {
    this.settings.set(RESTORE_KEY, Boolean(enabled), 'boolean', '启动时恢复桌面组件');
    return this.getRestoreOnLaunch();
  }

  /** Answers how many cards came back. None takes the focus. */
  async restoreAll(): Promise<number> {
    if (!this.getRestoreOnLaunch()) return 0;
    let count = 0;
    for (const { key } of this.list()) {
      // Caught for each card, so one failure doesn't keep the rest from coming back, and the
      // failed card stays pinned.
      try {
        const outcome = await this.putBack(key);
        if (outcome === 'opened') count++;
        if (outcome === 'missing') this.pinned.remove(key);
      } catch (error) {
        console.warn('[DesktopWidgets] 恢复失败', key, errorMessage(error));
      }
    }
    return count;
  }

  markQuitting(): void {
    this.isQuitting = true;
    this.windows.clickThrough.setPaused(true);
    // Places that wait to be written are stored now, as the program may end before their turn
    // comes.
    for (const card of this.windows.all.values()) card.savePendingBounds();
  }

  cancelQuitting(): void {
    this.isQuitting = false;
    this.windows.clickThrough.setPaused(false);
  }

  private async readTarget(target: DesktopCardTarget, size: DesktopCardSize) {
    if (typeof target === 'object' && target?.cardId) {
      if (!isHomeCardId(target.cardId)) throw new Error('没有这张首页卡片');
      return { cardId: target.cardId, size: 'compact' } as const;
    }
    // Null, undefined and an empty text all end up empty here and are refused without a lookup.
    const instanceId = String(target ?? '');
    const sizes = instanceId ? await this.findSizes(instanceId) : undefined;
    // An empty list of sizes passes: the instance exists, and resolveSize copes with none
    // declared.
    if (!sizes) throw new Error('组件实例不存在');
    return { instanceId, size: resolveSize(size, sizes) };
  }

  /** Nothing for an instance that is gone. Any other failure is thrown: it says nothing about the instance. */
  private async findSizes(instanceId: string): Promise<readonly WidgetSize[] | undefined> {
    try {
      const { instance, widget } = await this.widgets.getInstance(instanceId);
      // A deleted instance or widget can still be answered by the service, but for a card it
      // counts as gone.
      return instance.deletedAt || widget.deletedAt ? undefined : widget.manifest.sizes;
    } catch (error) {
      if (errorCode(error) === 'NOT_FOUND') return undefined;
      throw error;
    }
  }

  private async putBack(key: string): Promise<'opened' | 'missing' | 'unwanted'> {
    const card = this.isQuitting ? undefined : this.pinned.find(key);
    // Asked afresh, as things may have changed since the call was planned: the card unpinned,
    // pinned again with a window, or the program quitting.
    if (!card || this.windows.find(key)) return 'unwanted';
    if (card.instanceId && !(await this.findSizes(card.instanceId))) return 'missing';
    // Awaited only further down: the window can be found at once, and the listener has to be on it
    // before it shows.
    const opening = this.open(card, { inactive: true });
    // Xfce lays it over the window in use all the same.
    this.windows.find(key)?.once('show', () => this.shell.windows.getFocused()?.focus());
    await opening;
    return 'opened';
  }

  /**
   * Each way to a window ends here. The card is in the list by now, so the count includes it: 1
   * for the first.
   */
  private open(card: DesktopCard, { inactive }: { readonly inactive: boolean }): Promise<void> {
    const { key } = card;
    return this.windows.open(card, {
      inactive,
      pinnedCount: this.list().length,
      getAppearance: () => this.getAppearance(),
      listener: {
        onChange: (changes) => void storeOrWarn(key, () => this.pinned.update(key, changes)),
        onEnd: (end) => this.ended(key, end),
      },
    });
  }

  /**
   * A window that was removed takes its entry along, a destroyed one gets a successor. Any other
   * end, such as a replacement, leaves the list alone.
   */
  private ended(key: string, end: CardEnd): void {
    if (this.isQuitting) return;
    if (end === 'removed') void storeOrWarn(key, () => this.pinned.remove(key));
    if (end !== 'destroyed') return;
    const warn = (error: unknown) =>
      console.warn('[DesktopWidgets] 重新放回桌面失败', key, errorMessage(error));
    // The timer doesn't keep the process alive. If the user unpins the card within the two
    // seconds, putBack finds no entry and opens nothing.
    setTimeout(() => this.putBack(key).catch(warn), PUT_BACK_DELAY_MS).unref();
  }
}

/** What a window reports has no caller to whom a failure could go. */
async function storeOrWarn(key: string, store: () => void): Promise<void> {
  try {
    // This getInstance answers the database manager; it isn't the widget service's lookup of the
    // same name. Awaiting here lets the catch see a store that fails later, too.
    await getInstance().whenWritable(store);
  } catch (error) {
    console.warn('[DesktopWidgets] 保存失败', key, errorMessage(error));
  }
}
