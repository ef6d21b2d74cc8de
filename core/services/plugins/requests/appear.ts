import type { BridgeEvents, EventChannel } from '../../../../common/bridge';
import type { Caller } from './types';

const MOST_PER_SECOND = 5;

/** Puts something of a plugin on the screen. A loop that does so would keep all windows busy, so the user hears who it is. */
export function appear<Channel extends EventChannel>(
  { plugin, broadcast, appearances }: Caller,
  channel: Channel,
  payload: BridgeEvents[Channel],
): { readonly acknowledged: boolean } {
  const count = appearances.add();
  if (count <= MOST_PER_SECOND) broadcast(channel, payload);
  else if (count === MOST_PER_SECOND + 1) {
    const title = `插件「${plugin.manifest.name}」`;
    const body = '一下子发来太多通知或窗口，其余的没有显示';
    broadcast('plugin:notification', { pluginId: plugin.id, payload: { title, body, type: 'warning' } });
  }
  return { acknowledged: count <= MOST_PER_SECOND };
}
