import type { BridgeEvents, EventChannel } from '../../../common/bridge';
import type { Shell } from '../../shell';

export type Broadcast = <Channel extends EventChannel>(
  channel: Channel,
  payload: BridgeEvents[Channel],
) => void;

/** Tells every open window. */
export function createBroadcast(shell: Shell): Broadcast {
  return (channel, payload) => {
    try {
      for (const window of shell.windows.getAll()) window.send(channel, payload);
    } catch (error) {
      console.error(`广播事件失败: ${channel}`, error);
    }
  };
}
