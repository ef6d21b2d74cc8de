/*
 * Passes a plugin's clips, or addresses to clip, on to the clip service. Both actions need the
 * right to write notes and mark where the clip came from.
 */
import { fieldsOf } from '../../../../common/isRecord';
import type { Caller, Scope } from './types';
import { required, textOf } from './values';

const clipServiceOf = ({ services }: Caller) => required(services.clipService, '剪藏服务不可用');

export const clips: Scope = {
  permission: 'notes:write',
  checkService: clipServiceOf,
  unknownAction: '未知的剪藏 RPC 动作',
  actions: {
    save: {
      run: ({ clip, options }, caller) =>
        clipServiceOf(caller).saveClip(clip || {}, withSource(options, caller)),
    },
    clipUrl: {
      run: ({ url, options }, caller) =>
        clipServiceOf(caller).clipUrl(textOf(url), withSource(options, caller)),
    },
  },
};

/**
 * A source given by the plugin is kept; if it is missing or empty, the plugin's id takes its
 * place. It follows the spread so that it overrides the raw value.
 */
function withSource(options: unknown, { plugin }: Caller) {
  const given = fieldsOf(options);
  return { ...given, source: textOf(given.source) || plugin.id };
}
