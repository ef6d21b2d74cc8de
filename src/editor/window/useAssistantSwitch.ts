import { useCallback, useEffect } from 'react';
import { useStore } from '../../store/useStore';
import type { OpenAi } from '../selection/SelectionToolbar';

export interface AssistantSwitch {
  readonly isOpen: boolean;
  readonly setOpen: (isOpen: boolean) => void;
  /** Opens the panel and hands it a prompt. */
  readonly openAiWithPrompt: OpenAi;
}

/** Opens and closes the assistant's floating panel in the editor's window. */
export function useAssistantSwitch(isStandalone: boolean): AssistantSwitch {
  const isOpen = useStore((state) => state.aiCommandCenterOpen);
  // A widget in the note asks the assistant without knowing in which window it stands.
  const ownRequest = useStore((state) => (isStandalone ? state.aiCommandRequest : null));
  useEffect(() => {
    if (ownRequest) setOwnOpen(true);
  }, [ownRequest]);
  const setOpen = isStandalone ? setOwnOpen : setMainOpen;
  const openAiWithPrompt: OpenAi = useCallback(
    (text, options) => {
      if (text.trim() === '') return;
      setOpen(true);
      useStore.getState().aiDispatchCommand(text, options);
    },
    [setOpen],
  );
  return { isOpen, setOpen, openAiWithPrompt };
}

/** Also while the user has switched the panel of the main window off. */
function setOwnOpen(aiCommandCenterOpen: boolean): void {
  useStore.setState({ aiCommandCenterOpen });
}

/** Who asks for the panel here wants it, even after having switched it off. */
function setMainOpen(isOpen: boolean): void {
  const { setAiCommandCenterEnabled, setAiCommandCenterOpen } = useStore.getState();
  setAiCommandCenterEnabled(true);
  setAiCommandCenterOpen(isOpen);
}
