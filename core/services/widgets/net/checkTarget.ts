import { isIP } from 'node:net';
import { errorMessage } from '../../../../common/errorMessage';
import { hostAllowed } from '../../../../common/widgetFrame/hostAllowed';
import { WidgetError } from '../WidgetError';
import { isPrivateAddress } from './addresses';

/** All IP addresses of a name. */
export type Resolver = (host: string) => Promise<readonly string[]>;

/** Throws unless a widget with these hosts may ask the URL. Answers the only addresses that the request may go to. */
export async function checkTarget(
  url: URL,
  hosts: readonly string[],
  resolve: Resolver,
): Promise<readonly string[]> {
  const host = url.hostname;
  if (url.protocol !== 'https:') throw new WidgetError('NET_INSECURE', '组件只能访问 https 网址');
  if (url.username || url.password) throw new WidgetError('NET_INVALID', '网址不能包含账号密码');
  if (url.port) throw notAllowed('组件只能访问默认 https 端口');
  if (!hostAllowed(host, hosts)) throw notAllowed(`组件清单的 network 中没有声明 ${host}`);
  if (isIP(host) || host.startsWith('[')) throw notAllowed('不允许直接访问 IP 地址');

  const addresses = await resolve(host).catch((error) => {
    throw new WidgetError('NET_DNS_FAILED', `无法解析域名 ${host}：${errorMessage(error)}`);
  });
  if (addresses.length === 0 || addresses.some(isPrivateAddress)) {
    throw new WidgetError('NET_PRIVATE_ADDRESS', `${host} 指向本机或局域网地址，已拒绝访问`);
  }
  return addresses;
}

function notAllowed(message: string): WidgetError {
  return new WidgetError('NET_HOST_NOT_ALLOWED', message);
}
