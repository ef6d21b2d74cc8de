import { createContext } from 'react';

/** What is said in a recording of a note. */
export interface Transcript {
  readonly text: string;
  /** The recording's address as the note has it. */
  readonly recording: string;
}

/** Takes the words that came only after their editor was left: writing down a long recording takes minutes. */
export const LateTranscripts = createContext((_transcript: Transcript): void => undefined);
