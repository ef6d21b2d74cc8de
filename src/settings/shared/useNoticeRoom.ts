import { useEffect, useState } from 'react';

/** What takes longer, such as a download, would have the empty room stand there like a mistake. */
const PATIENCE_MS = 3000;

/**
 * The notice for which a page keeps room, and how to give that up when the user closes it. While the next one is awaited, the
 * last keeps it unseen: else all that stands below would jump up and down, and another button would come under the pointer.
 */
export function useNoticeRoom<Notice>(notice: Notice | undefined, isNextAwaited: boolean) {
  const [last, setLast] = useState(notice);
  const kept = notice || !isNextAwaited ? notice : last;
  if (kept !== last) setLast(kept);
  const isEmpty = kept !== notice;
  useEffect(() => {
    if (!isEmpty) return;
    const timer = setTimeout(() => setLast(undefined), PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [isEmpty]);
  return [kept, () => setLast(undefined)] as const;
}
