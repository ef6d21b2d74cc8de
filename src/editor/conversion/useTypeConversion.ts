/*
 * Keeps one TypeConversion across renders, built from the arguments of the first render, and
 * aborts its running conversion when the component unmounts.
 */
import { useEffect, useState } from 'react';
import { useError } from '../../ui/notify/useError';
import type { NoteEditing } from '../note/NoteEditing';
import { TypeConversion } from './TypeConversion';
import type { SceneReader } from './toMarkdown';

/** One for the life of an editor. */
export function useTypeConversion(editing: NoteEditing, board: SceneReader): TypeConversion {
  const { showError } = useError();
  const [conversion] = useState(() => new TypeConversion(editing, board, showError));
  useEffect(() => conversion.cancel, [conversion]);
  return conversion;
}
