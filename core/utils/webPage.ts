/** What stands at a wrong address, and what a network sends in the place of every answer until somebody has logged in. */
export function isWebPage(text: string): boolean {
  const start = text.slice(0, 1000).trimStart();
  return start.startsWith('<') && /<(!doctype\s+)?html\b/i.test(start);
}

/** For answers whose text is read by somebody else, or never as a whole. */
export function isHtml({ headers }: Response): boolean {
  return /^text\/html\b/i.test(headers.get('content-type') ?? '');
}

/** For callers that expect data. */
export class WebPageError extends Error {
  constructor() {
    super(
      '收到的是一个网页，不是服务器的数据。若网络需要登录（如酒店的 Wi-Fi），请先在浏览器中登录；否则请检查地址',
    );
  }
}
