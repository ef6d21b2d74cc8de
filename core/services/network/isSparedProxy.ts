/** Whether `NO_PROXY` names the host, read as the core's other requests read it. */
export function isSparedProxy(hostname: string, port: string, env = process.env): boolean {
  const list = env.NO_PROXY ?? env.no_proxy ?? '';
  if (list === '*') return true;
  return list
    .toLowerCase()
    .split(/[,\s]/)
    .some((entry) => {
      const name = entry.replace(/^\*?\./, '');
      return name !== '' && [hostname, `${hostname}:${port}`].some((host) => `.${host}`.endsWith(`.${name}`));
    });
}
