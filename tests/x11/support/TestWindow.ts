/*
 * Wraps a native window and the protocol session of its page, so that tests can wait for what the
 * window system reports and ask the page itself. The list of reports is filled from outside while
 * the window lives, and its last entry counts as the present state. A click helper works on
 * several such windows and tells which page received the click.
 */
import { expect, vi } from 'vitest';
import type { Size } from '../../../common/types/system/window';
import type { ProtocolSession } from '../../../core/shell/thread/browser/ProtocolSession';
import type { WindowState } from '../../../core/shell/thread/protocol';
import type { NativeWindow } from '../../../core/shell/thread/windowSystem';
import { currentDesktop } from '../../support/desktop';
import { patience } from './patience';

export class TestWindow {
  constructor(
    readonly native: NativeWindow,
    private readonly session: ProtocolSession,
    readonly reports: readonly WindowState[],
  ) {}

  /** As reported last. */
  get state(): WindowState | undefined {
    // Undefined until the first report has come.
    return this.reports.at(-1);
  }

  /** Waits until the system reports this. */
  async becomes(state: Partial<WindowState>): Promise<void> {
    // Compares only the properties that are given, also within bounds, and tries again until they
    // match or patience runs out.
    await vi.waitFor(() => expect(this.state).toMatchObject(state), patience);
  }

  async show(): Promise<void> {
    this.native.show(true);
    await this.becomes({ isVisible: true, isFocused: true });
  }

  async evaluate(expression: string): Promise<unknown> {
    const params = { expression, returnByValue: true };
    const { result } = await this.session.send<{ result: { value?: unknown } }>('Runtime.evaluate', params);
    return result.value;
  }

  /** Waits until the page has loaded and fills a window of this size. */
  async hasPage({ width, height }: Size): Promise<void> {
    const question = '[document.readyState, innerWidth, innerHeight].join()';
    const answer = `complete,${width},${height}`;
    await vi.waitFor(async () => expect(await this.evaluate(question)).toBe(answer), patience);
  }
}

/** Clicks on the screen and answers which of the windows heard it, by its place in the list. */
export async function findClicked(x: number, y: number, windows: readonly TestWindow[]): Promise<number> {
  const countAll = () => Promise.all(windows.map((window) => window.evaluate('clicks')));
  // The counts go on from earlier clicks, so only the difference tells. From [2, 0] to [2, 1] the
  // answer is 1.
  const before = await countAll();
  await currentDesktop().xdotool('mousemove', x, y, 'click', 1);
  return vi.waitFor(async () => {
    const after = await countAll();
    // When no page hears the click the counts stay equal, and the wait fails instead of answering
    // -1.
    expect(after).not.toEqual(before);
    return after.findIndex((count, index) => count !== before[index]);
  }, patience);
}
