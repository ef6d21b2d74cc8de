import { useRef, useState } from 'react';
import { errorMessage } from '../../common/errorMessage';

export interface ChoiceHost<Choice> {
  /** What it throws is shown in the dialog, which then stays open. */
  readonly onSelect: (choice: Choice) => unknown;
  readonly onClose: () => void;
}

/** For a dialog that hands one choice to its host, and has that made first where it is something new. */
export function useOneChoice<Choice>({ onSelect, onClose }: ChoiceHost<Choice>, failure: string) {
  const [isBusy, setIsBusy] = useState(false);
  const [error, setError] = useState('');
  /** Stays set after a success: the dialog still takes clicks while it fades. */
  const isTaken = useRef(false);

  const hand = async (getChoice: () => Choice | Promise<Choice>) => {
    if (isTaken.current) return;
    isTaken.current = true;
    setIsBusy(true);
    setError('');
    try {
      await onSelect(await getChoice());
      onClose();
    } catch (cause) {
      isTaken.current = false;
      setError(errorMessage(cause) || failure);
    }
    setIsBusy(false);
  };
  return { isBusy, error, clearError: () => setError(''), hand };
}
