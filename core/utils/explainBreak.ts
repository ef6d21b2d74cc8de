/** What breaks off a download says only "terminated". Other failures pass unchanged. */
export function explainBreak(error: unknown): unknown {
  const isBreak = error instanceof TypeError && error.cause !== undefined;
  return isBreak ? new Error('连接中途断开，没有下载完，请检查网络后重试') : error;
}
