/*
 * Refuses a file that is larger than the limit in the user's settings, or than 50 MB when that
 * setting can't be read or is no number.
 */
import { MB } from '../../../common/byteSizes';
import type { SettingsService } from '../settings/SettingsService';

const ATTACHMENT_DEFAULT_MAX_BYTES = 50 * MB;

/** Fails for a file that is larger than the user allows. */
export async function checkAttachmentSize(
  size: number,
  settings: Pick<SettingsService, 'getSetting'> | undefined,
): Promise<void> {
  const answer = await settings?.getSetting('attachmentMaxSizeMB');
  const limit = toBytes(answer?.success ? answer.data : undefined);
  if (size <= limit) return;
  throw new Error(`文件大小 ${(size / MB).toFixed(1)} MB 超过限制 ${Math.round(limit / MB)} MB`);
}

/** 0 stands for no limit. */
function toBytes(megabytes: unknown): number {
  if (typeof megabytes !== 'number' || Number.isNaN(megabytes)) return ATTACHMENT_DEFAULT_MAX_BYTES;
  // A fraction such as 2.5 is rounded down to whole bytes, and a negative number lifts the limit
  // as 0 does.
  return megabytes > 0 ? Math.floor(megabytes * MB) : Number.POSITIVE_INFINITY;
}
