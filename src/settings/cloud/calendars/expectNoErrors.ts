import type { CalendarSyncResult } from '../../../../common/types/todos/calendar';

const SHOWN_ERRORS = 3;

/** Throws with the reasons when a part of the run failed: the rest of it is no success. */
export function expectNoErrors({ errors, localToRemote, remoteToLocal }: CalendarSyncResult): void {
  if (errors.length === 0) return;
  const more = errors.length - SHOWN_ERRORS;
  throw new Error(
    [
      `同步未全部完成。上传: ${localToRemote}, 下载: ${remoteToLocal}`,
      ...errors.slice(0, SHOWN_ERRORS),
      ...(more > 0 ? [`另有 ${more} 项失败`] : []),
    ].join('\n'),
  );
}
