/** The address of a stored file that a note names by its path. Anything else comes back unchanged. */
export function toAppAssetUrl<Value>(path: Value): Value | string {
  if (typeof path !== 'string' || !/^(?:\.\/)?(?:images|audio|attachments)\//i.test(path)) return path;
  return `app://${path.replace(/^\.\//, '')}`;
}

/** The path on this computer, or on a share, behind a `file://` link. */
export function fileUrlToPath(url: string): string {
  try {
    const { host, pathname } = new URL(url);
    const path = decodeURIComponent(pathname);
    if (host) return `//${host}${path}`;
    return /^\/[a-z]:\//i.test(path) ? path.slice(1) : path;
  } catch {
    return url.replace(/^file:\/\//i, ''); // Typed by hand, with a stray "%".
  }
}

/** The target of a Markdown link, in brackets that let it hold blanks, parentheses and any other character. */
export function angleBracketUrl(target: string | null | undefined): string {
  const text = (target ?? '').replace(/[\r\n]/g, '');
  return `<${text.replaceAll('\\', '%5C').replaceAll('<', '%3C').replaceAll('>', '%3E')}>`;
}
