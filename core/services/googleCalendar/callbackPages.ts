// What the user's browser shows when Google has sent it back.

export const NEUTRAL_PAGE = page('Zezar', '<p>此窗口可以关闭</p>');

export const SUCCESS_PAGE = page(
  '授权成功',
  `<h1 style="color: #2e9e4f">✓ 授权成功！</h1>
<p>已获得 Google Calendar 访问权限</p>
<p>请返回 Zezar 继续配置</p>
<script>addEventListener('load', () => setTimeout(() => window.close(), 3000));</script>`,
);

/** The reason comes from the address, so from anybody. */
export function errorPage(reason: string): string {
  const escaped = reason.replace(/[&<>"']/g, (sign) => `&#${sign.charCodeAt(0)};`);
  return page(
    '授权失败',
    `<h1 style="color: #d9534f">授权失败</h1><p>${escaped}</p><p>请返回 Zezar 重试</p>`,
  );
}

function page(title: string, body: string): string {
  return `<!doctype html>
<html lang="zh-CN">
<head>
<meta charset="utf-8">
<meta name="color-scheme" content="light dark">
<title>${title}</title>
</head>
<body style="font-family: system-ui, sans-serif; text-align: center; padding: 20vh 24px 0">
${body}
</body>
</html>`;
}
