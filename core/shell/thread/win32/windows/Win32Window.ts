import { setTimeout as sleep } from 'node:timers/promises';
import type { Bounds } from '../../../../../common/types/system/window';
import { letRun } from '../../browser/ProtocolSession';
import { PlainWindow } from '../../plain/PlainWindow';
import type { WindowLook, WindowState } from '../../protocol';
import type { SystemWindow } from './SystemWindow';
import type { WindowPlace } from './toPoint';

/** The desktop may hang just then. */
const CLOSE_PATIENCE_MS = 1000;

/**
 * A window that the browser moves and the system hides and holds. The browser would show a hidden window that it is to
 * focus or to give another state, so that waits until it shows.
 */
export class Win32Window extends PlainWindow {
  /** Wished while it was hidden. */
  private isToBeMaximized?: boolean;
  private bounds?: Bounds;

  constructor(
    private readonly system: SystemWindow,
    private readonly gone: () => void,
    ...plain: ConstructorParameters<typeof PlainWindow>
  ) {
    super(...plain);
  }

  override show(withFocus: boolean): void {
    letRun('Showing a window', this.appear(withFocus));
  }

  override hide(): void {
    letRun('Hiding a window', this.disappear());
  }

  override focus(): void {
    this.whenShown(() => super.focus());
  }

  override minimize(): void {
    this.whenShown(() => super.minimize());
  }

  override restore(): void {
    this.whenShown(() => super.restore());
  }

  override maximize(): void {
    this.setMaximized(true);
  }

  override unmaximize(): void {
    this.setMaximized(false);
  }

  override changeLook(look: Partial<WindowLook>): void {
    letRun('Changing a window', this.changeSystem(look));
  }

  override forget(): void {
    super.forget();
    this.gone();
  }

  /** Nothing while it is out of sight. */
  get place(): WindowPlace | undefined {
    const { bounds, system } = this;
    return bounds && system.isVisible && !system.isMinimized ? { bounds, area: system.area } : undefined;
  }

  /** The desktop must not go on owning a window that closes. */
  async prepareToClose(): Promise<void> {
    if (!this.system.staysOnDesktop) return;
    await Promise.race([this.system.change({ staysOnDesktop: false }), sleep(CLOSE_PATIENCE_MS)]);
  }

  protected override complete(state: WindowState): WindowState {
    const { system } = this;
    this.bounds = state.bounds;
    system.stayHidden();
    const isVisible = state.isVisible && system.isVisible;
    // There is no button that would bring it back.
    const isLost = state.isMinimized && isVisible && system.isOffTaskbar;
    if (isLost) system.bringBackMinimized();
    return {
      ...state,
      isVisible,
      isFocused: state.isFocused && isVisible,
      isMinimized: state.isMinimized && isVisible && !isLost,
      isMaximized: this.isToBeMaximized ?? state.isMaximized,
      isAlwaysOnTop: system.isAlwaysOnTop,
    };
  }

  private async changeSystem(wishes: Parameters<SystemWindow['change']>[0]): Promise<void> {
    await this.system.change(wishes);
    this.look();
  }

  private async appear(withFocus: boolean): Promise<void> {
    await this.system.change({ isVisible: true });
    if (!this.system.isToBeVisible) return;
    // A window that the system refuses to show must not stay out of reach.
    if (this.system.isMinimized || !this.system.isVisible) super.restore();
    if (this.isToBeMaximized !== undefined) this.setMaximized(this.isToBeMaximized);
    if (withFocus) super.focus();
    this.look();
  }

  private async disappear(): Promise<void> {
    await this.changeSystem({ isVisible: false });
    const isRefused = !this.system.isToBeVisible && this.system.isVisible;
    if (isRefused) super.hide();
  }

  private setMaximized(isMaximized: boolean): void {
    this.isToBeMaximized = isMaximized;
    this.whenShown(() => {
      this.isToBeMaximized = undefined;
      if (isMaximized) super.maximize();
      else super.unmaximize();
    });
  }

  private whenShown(act: () => void): void {
    const wait = async () => {
      await this.system.settled;
      if (this.system.isVisible) act();
    };
    letRun('Changing a window', wait());
  }
}
