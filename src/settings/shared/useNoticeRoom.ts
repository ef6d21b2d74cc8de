import { useState } from 'react';

/**
 * The notice for which a page keeps room, and how to give that up when the user closes it. While the next one is awaited, the
 * last keeps it unseen: else all that stands below would jump up and down, and another button would come under the pointer.
 */
export function useNoticeRoom<Notice>(notice: Notice | undefined, isNextAwaited: boolean) {
  const [last, setLast] = useState(notice);
  const kept = notice || !isNextAwaited ? notice : last;
  if (kept !== last) setLast(kept);
  return [kept, () => setLast(undefined)] as const;
}
