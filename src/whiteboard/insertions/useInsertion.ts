import { useEffect, useRef, useState } from 'react';
import { focusCanvas } from '../panels/componentParts';
import type { DrawingApi } from '../scene/componentScene';
import type { SourceImage } from './sourceImages';

/** Code for something new, or for a picture that it then replaces. */
type SourceInsertion = Pick<SourceImage, 'kind'> & Partial<SourceImage>;
export type Insertion = SourceInsertion | { readonly kind: 'note' };

/** Which of the dialogs is open. */
export function useInsertion(api: DrawingApi | undefined, container: HTMLElement) {
  const [insertion, setInsertion] = useState<Insertion>();
  const isFocusDue = useRef(false);
  const editedId = insertion?.kind === 'note' ? undefined : insertion?.id;

  useEffect(() => {
    if (!api || editedId === undefined) return;
    const closeIfGone = () => {
      if (!api.getSceneElements().some(({ id }) => id === editedId)) setInsertion(undefined);
    };
    closeIfGone();
    return api.onChange(closeIfGone);
  }, [api, editedId]);

  // After an insertion the component is a new one, so the dialog can't give the focus back by itself.
  useEffect(() => {
    if (insertion) isFocusDue.current = true;
    else if (api && isFocusDue.current) {
      isFocusDue.current = false;
      focusCanvas(container);
    }
  }, [insertion, api, container]);

  return {
    insertion,
    open: (wanted: Insertion) => setInsertion(wanted),
    close: () => setInsertion(undefined),
  };
}
