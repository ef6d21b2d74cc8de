import type { RequestChannel, SendChannel } from '../../../common/bridge';
import { BridgeChannels } from '../server/bridge/BridgeChannels';
import type { DesktopWindow } from '../types';

/** Lets a test ask what a page would ask. */
export class RecordingChannels extends BridgeChannels {
  /** Asks as the page of a window; what comes back is a copy, as it would be there. */
  async ask(window: DesktopWindow, channel: RequestChannel, ...args: unknown[]): Promise<unknown> {
    return structuredClone(await this.answer(window.id, channel, structuredClone(args)));
  }

  tell(window: DesktopWindow, channel: SendChannel, message: unknown): void {
    this.hear(window.id, channel, structuredClone(message));
  }
}
