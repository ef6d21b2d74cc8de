/** What the user reads when something fails. */
export const MESSAGES = {
  notAuthorized: '未授权,请先完成 OAuth 授权',
  expired: '授权已过期,请重新授权',
  noCalendar: '这个 Google 账号中没有所选的日历，请重新选择',
  listTimeOut: '网络请求超时，请检查网络连接或代理设置',
  portsTaken: '无法启动 OAuth 服务器：所有端口都已被占用。\n\n请关闭可能占用端口 8888-9999 的程序后重试。',
  noBrowser: '无法打开浏览器，请手动访问授权链接',
  superseded: '授权已取消：已开始新的授权',
  exchangeTimeOut: [
    '请求超时：连接 Google 服务超过 60 秒。',
    '',
    '可能原因：',
    '1. VPN 连接不稳定或速度过慢',
    '2. Google 服务响应缓慢',
    '',
    '解决方法：',
    '1. 检查 VPN 连接状态',
    '2. 尝试更换 VPN 节点',
    '3. 稍后重试',
    '4. 或使用 CalDAV 方式同步 iCloud 日历',
  ].join('\n'),
  unreachable: [
    '网络连接超时：无法访问 Google 服务。',
    '',
    '可能原因：',
    '1. Google 服务在部分地区被限制访问',
    '2. 需要使用 VPN 或代理',
    '',
    '解决方法：',
    '1. 开启 VPN 后重试',
    '2. 或使用 CalDAV 方式同步 iCloud 日历',
  ].join('\n'),
} as const;

/**
 * The reason goes into the first line unchanged, so `access_denied` gives `授权失败: access_denied`;
 * the advice below it is the same for every reason. An empty reason leaves that line ending after
 * the colon.
 */
export function deniedMessage(reason: string): string {
  // The address in the last line is fixed text: its port 8888 is the first of `REDIRECT_PORTS`,
  // and a change there doesn't reach it.
  return [
    `授权失败: ${reason}`,
    '',
    '可能原因：',
    '1. Redirect URI 未在 Google Cloud Console 中配置',
    '2. 请确保添加 http://localhost:8888/oauth2callback 到授权重定向 URI 列表',
  ].join('\n');
}
