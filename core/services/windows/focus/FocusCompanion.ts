/*
 * Opens a frameless card at the top right of the display on which the owner window lies, and keeps
 * it in step with a copy of the session. Starting and updating change that copy and push it to the
 * page. Focus and blur events of the program's windows decide whether the card is visible, while
 * EdgeDocking moves it at the edges of the desktop. Wishes from the card go to the owner, and
 * ending the session removes listeners, pending delay and window together.
 */
import type { Done, ResultEnvelope } from '../../../../common/types/result';
import type { FocusAction, FocusSession } from '../../../../common/types/todos/focusSession';
import type { DesktopWindow, Shell } from '../../../shell';
import { bringForward } from '../../../utils/windows/bringForward';
import { Delay } from '../Delay';
import { FLOATING_CARD } from '../floatingCard';
import { requirePage, type WindowRegistry } from '../WindowRegistry';
import { CONCEAL_DELAY_MS, EdgeDocking } from './EdgeDocking';

interface Companion {
  readonly window: DesktopWindow;
  readonly docking: EdgeDocking;
  /**
   * Set once the window is ready to show; until then `showOrHide` leaves it hidden.
   */
  hasPage: boolean;
}

const ID = 'focus-session';
const SIZE = { width: 294, height: 104 };
const MARGIN = 18;
/** When the focus goes from one window of the program to another, none has it for a moment. */
const FOCUS_CHANGE_MS = 90;

/**
 * The small window that shows a running focus session while the user works in other programs. The session belongs to
 * the page that started it; this window only shows it and passes the user's wishes on.
 */
export class FocusCompanion {
  private session?: FocusSession;
  private owner?: DesktopWindow;
  private companion?: Companion;
  private readonly focusChange = new Delay();

  constructor(
    private readonly registry: WindowRegistry,
    private readonly shell: Shell,
  ) {}

  async start(session: FocusSession, owner?: DesktopWindow): Promise<Done> {
    // A start during a running session replaces the session but must not add the listeners twice.
    // The window is reused as well.
    if (!this.session) this.followFocus();
    this.session = { ...session };
    this.owner = owner ?? this.owner;
    if (!this.companion) await this.open(this.session);
    // If the session ended while the page was loading, this and the next call find no session and
    // do nothing.
    this.tellCompanion();
    this.showOrHide();
    return { success: true };
  }

  update(changes: Partial<FocusSession>): ResultEnvelope {
    if (!this.session) return { success: false, error: 'no active focus session' };
    this.session = { ...this.session, ...changes };
    this.tellCompanion();
    return { success: true };
  }

  end(): Done {
    this.session = undefined;
    this.owner = undefined;
    this.focusChange.cancel();
    this.shell.windows.off('focus', this.windowFocused);
    this.shell.windows.off('blur', this.windowBlurred);
    // The reference to the companion is cleared by its `closed` handler.
    this.companion?.window.destroy();
    return { success: true };
  }

  /**
   * Revealing and concealing concern only the card and need no owner; they succeed even when
   * nothing is docked. Everything else needs an owner window that still exists.
   */
  handleAction(action: FocusAction): ResultEnvelope {
    if (!action) return { success: false, error: 'invalid focus window action' };
    if (action.type === 'reveal-overlay') this.companion?.docking.reveal();
    else if (action.type === 'conceal-overlay')
      this.companion?.docking.concealSoon(CONCEAL_DELAY_MS.afterBlur);
    else if (!this.owner || this.owner.isDestroyed()) {
      return { success: false, error: 'focus owner window unavailable' };
    } else if (action.type === 'show-main') bringForward(this.owner);
    else this.owner.send('focus-session:action', { ...action, type: action.type });
    return { success: true };
  }

  private async open(session: FocusSession): Promise<void> {
    const { screen } = this.shell;
    const { workArea } = this.owner
      ? screen.getDisplayMatching(this.owner.getBounds())
      : screen.getPrimaryDisplay();
    // On a work area that starts at 0, 0 and is 1280 wide, x is 1280 - 294 - 18 = 968 and y is 18.
    const options = {
      ...FLOATING_CARD,
      ...SIZE,
      x: workArea.x + workArea.width - SIZE.width - MARGIN,
      y: workArea.y + MARGIN,
      query: { type: 'focus' },
    };
    const window = this.registry.add(ID, options, session);
    const companion: Companion = { window, docking: new EdgeDocking(window, screen), hasPage: false };
    this.companion = companion;
    window.on('closed', () => {
      // A late event of an earlier window must not clear its successor.
      if (this.companion === companion) this.companion = undefined;
    });
    window.setVisibleOnAllWorkspaces(true);
    window.once('ready-to-show', () => {
      companion.hasPage = true;
      this.showOrHide();
    });
    this.registry.reloadAfterCrash(ID, window);
    await requirePage(window);
  }

  /** A page that starts late, or anew, asks for the latest state. */
  private tellCompanion(): void {
    if (!this.companion || !this.session) return;
    this.registry.setStartData(ID, this.session);
    this.companion.window.send('focus-session:update', this.session);
  }

  /** Shown only while the program itself is in the background. */
  private showOrHide(): void {
    if (!this.session || !this.companion?.hasPage) return;
    const { window } = this.companion;
    // The companion itself does not count, or its own focus would hide it.
    const isInFront = this.shell.windows.getAll().some((other) => other !== window && other.isFocused());
    if (isInFront) {
      window.hide();
      return;
    }
    if (!window.isVisible()) window.showWithoutFocus();
    window.setAlwaysOnTop(true);
  }

  private followFocus(): void {
    this.shell.windows.on('focus', this.windowFocused);
    this.shell.windows.on('blur', this.windowBlurred);
  }

  /**
   * Both handlers are fields holding arrow functions, so that `end` can remove the very functions
   * that `followFocus` added.
   */
  private readonly windowFocused = (window: DesktopWindow): void => {
    if (window !== this.companion?.window) this.companion?.window.hide();
  };

  private readonly windowBlurred = (): void => {
    this.focusChange.start(FOCUS_CHANGE_MS, () => this.showOrHide());
  };
}
