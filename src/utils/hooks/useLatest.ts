import { type RefObject, useLayoutEffect, useRef } from 'react';

/** For handlers that stay the same while what they call changes, so that rows needn't be drawn anew. */
export function useLatest<Value>(value: Value): Readonly<RefObject<Value>> {
  const latest = useRef(value);
  useLayoutEffect(() => {
    latest.current = value;
  });
  return latest;
}
