import { ClipError } from './ClipError';

const TRACKING_PARAMS =
  /^(utm_\w+|spm|from|fbclid|gclid|share_(source|medium|token)|scene|srcid|sharer_\w+|clicktime|enterid|ref|ref_src|isappinstalled|timestamp|chksm|mpshare|sessionid)$/i;

/** The key that all addresses of one page share. */
export function normalizeUrl(raw: string): string {
  if (!URL.canParse(raw.trim())) throw new ClipError('INVALID_URL', '链接格式不正确');
  const url = new URL(raw.trim());
  if (url.protocol !== 'http:' && url.protocol !== 'https:') {
    throw new ClipError('INVALID_URL', '只支持 http / https 链接');
  }
  // Behind "#/" or "#!" a site that loads no new pages names the page shown.
  if (!/^#[/!]./.test(url.hash)) url.hash = '';
  for (const key of [...url.searchParams.keys()]) {
    if (TRACKING_PARAMS.test(key)) url.searchParams.delete(key);
  }
  return url.href.replace(/\/$/, '');
}
