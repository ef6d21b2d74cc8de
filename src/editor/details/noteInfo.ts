/*
 * Turns a note's raw data into what its details show: dates into a fixed Chinese format, and
 * loosely typed metadata into a clip's address and site name, or undefined if it describes no
 * clip.
 */
import { format } from 'date-fns';
import { isRecord } from '../../../common/isRecord';

/**
 * Indexed by `getDay()`, which counts from 0 for Sunday, so the order must stay.
 */
const WEEKDAY_NAMES = ['周日', '周一', '周二', '周三', '周四', '周五', '周六'] as const;

/** Such as "2025年3月5日 周三 09:07", in local time. */
export function formatFullDateTime(date: Date | null): string {
  if (!date) return '未知';
  return `${format(date, 'y年M月d日')} ${WEEKDAY_NAMES[date.getDay()]} ${format(date, 'HH:mm')}`;
}

export interface ClipSource {
  readonly url: string;
  readonly site: string;
}

/** Where a note was clipped from, if it was. */
export function clipSourceOf({ meta }: { readonly meta?: unknown }): ClipSource | undefined {
  const fields = typeof meta === 'string' ? parseMeta(meta) : meta;
  const source = isRecord(fields) ? fields.source : undefined;
  if (!isRecord(source) || source.type !== 'clip') return undefined;
  const { url, site } = source;
  if (typeof url !== 'string' || !url) return undefined;
  return { url, site: typeof site === 'string' && site ? site : readSite(url) };
}

function parseMeta(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined; // Other programs may have written it.
  }
}

function readSite(url: string): string {
  // The whole address stands in where it can't be parsed or has no host, so the name is empty only
  // for an empty address.
  return (URL.canParse(url) && new URL(url).hostname.replace(/^www\./, '')) || url;
}
