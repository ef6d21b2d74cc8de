/*
 * Passes a widget's request on to the network service along with its approved hosts, and fails
 * with NETWORK_APPROVAL_REQUIRED while even one host is pending, whichever host the request names.
 */
import { WidgetError } from '../WidgetError';
import type { WidgetCalls } from './types';

export const netCalls: WidgetCalls = {
  'net.fetch': {
    asks: 'network',
    permission: 'net:fetch',
    run: (params, { widgetId, manifest }, { approvals, net }) => {
      const { hosts, pending } = approvals.networkStatus(widgetId, manifest);
      if (pending.length > 0) {
        throw new WidgetError('NETWORK_APPROVAL_REQUIRED', `等待用户允许访问：${pending.join('、')}`);
      }
      return net.fetch(params, { owner: widgetId, hosts });
    },
  },
};
