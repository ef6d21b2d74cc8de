import { useEffect } from 'react';
import { inOneLine } from '../../common/cutText';

export const PROGRAM_NAME = 'Zezar';

/** Names the window in the system's task bar after what it shows. */
export function useDocumentTitle(shown: string): void {
  const title = toDocumentTitle(shown);
  useEffect(() => {
    document.title = title;
  }, [title]);
}

export function toDocumentTitle(title: string): string {
  return title === '' || title === PROGRAM_NAME ? PROGRAM_NAME : `${inOneLine(title)} - ${PROGRAM_NAME}`;
}
