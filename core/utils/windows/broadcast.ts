import type { BridgeEvents, EventChannel } from '../../../common/bridge';
import type { Shell } from '../../shell';

export type Broadcast = <Channel extends EventChannel>(
  channel: Channel,
  payload: BridgeEvents[Channel],
) => void;

const listeners = new Set<(channel: EventChannel) => void>();

/** For those in the core who need the same news as the windows, whoever tells it. */
export function onBroadcast(channel: EventChannel, hear: () => void): void {
  listeners.add((told) => told === channel && hear());
}

/** Tells every open window. */
export function createBroadcast(shell: Shell): Broadcast {
  return (channel, payload) => {
    try {
      for (const window of shell.windows.getAll()) window.send(channel, payload);
      for (const hear of listeners) hear(channel);
    } catch (error) {
      console.error(`广播事件失败: ${channel}`, error);
    }
  };
}
