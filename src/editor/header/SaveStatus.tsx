/*
 * Reduces the state of the editing store to one of five phases and shows it as a small icon with a
 * tooltip. The choice of phase runs as the store selector, so typing that leaves the phase as it
 * was doesn't render the component again through it. The phase is then the key to two tables, one
 * for the words and one for the icon. The words serve both as tooltip and as accessible name,
 * since the icon alone says nothing to a screen reader.
 */
import Box from '@mui/material/Box';
import { keyframes } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { zhCN } from 'date-fns/locale/zh-CN';
import { type ReactNode, useReducer } from 'react';
import { useStore } from 'zustand';
import { translate } from '../../i18n/translate';
import { ErrorIcon, SuccessIcon } from '../../icons/controlIcons';
import { SaveIcon } from '../../icons/headerIcons';
import { formatRelativeTime } from '../../utils/time/storedTimes';
import type { EditorState } from '../note/editorState';
import type { NoteEditing } from '../note/NoteEditing';

/** Whether all of the note is saved. */
export function SaveStatus({ editing }: { readonly editing: NoteEditing }) {
  const phase = useStore(editing.store, findPhase);
  const lastSaved = useStore(editing.store, (state) => state.lastSaved);
  // How long ago that was changes by itself.
  const [, readClock] = useReducer((count: number) => count + 1, 0);
  // The table holds functions so that only the entry of the current phase runs. The relative time
  // is thus worked out only for 'saved', where findPhase has made sure that lastSaved isn't null.
  const text = {
    saving: () => translate('common.autoSaving'),
    failed: () => '保存失败',
    dirty: () => translate('common.editing'),
    saved: () => translate('common.lastSaved', { time: formatRelativeTime(lastSaved, { locale: zhCN }) }),
    new: () => translate('common.newNote'),
  }[phase]();

  return (
    <Tooltip title={text} onOpen={readClock}>
      <Box
        role="status"
        aria-label={text}
        sx={{ flexShrink: 0, width: 32, display: 'grid', placeItems: 'center' }}
      >
        {ICONS[phase]}
      </Box>
    </Tooltip>
  );
}

type Phase = 'saving' | 'failed' | 'dirty' | 'saved' | 'new';

/**
 * The order of the tests decides which state wins. With isSaving false, an error text and isDirty
 * true the answer is 'failed', not 'dirty'; once another attempt sets isSaving, 'saving' hides
 * that error.
 */
function findPhase({ isSaving, saveError, isDirty, lastSaved }: EditorState): Phase {
  if (isSaving) return 'saving';
  if (saveError !== null) return 'failed';
  if (isDirty) return 'dirty';
  return lastSaved === null ? 'new' : 'saved';
}

const pulse = keyframes({ '50%': { opacity: 0.35 } });
/**
 * The dot is back in place at 60%, so of 1.2 seconds it rests for the last 0.48. Delays of 0, 0.15
 * and 0.3 turn three dots into a wave.
 */
const bounce = keyframes({ '30%': { transform: 'translateY(-3px)' }, '60%': { transform: 'none' } });

/**
 * Without a delay the dot stands still. The test is against undefined because a delay of 0 must
 * still animate.
 */
function Dot({ delay }: { readonly delay?: number }) {
  return (
    <Box
      component="span"
      sx={{
        width: 4,
        height: 4,
        borderRadius: '50%',
        bgcolor: 'text.secondary',
        ...(delay !== undefined && {
          '@media (prefers-reduced-motion: no-preference)': {
            animation: `${bounce} 1.2s ${delay}s infinite`,
          },
        }),
      }}
    />
  );
}

const ICONS: Readonly<Record<Phase, ReactNode>> = {
  saving: (
    <SaveIcon
      sx={{
        fontSize: 16,
        color: 'text.secondary',
        '@media (prefers-reduced-motion: no-preference)': { animation: `${pulse} 1.2s infinite` },
      }}
    />
  ),
  failed: <ErrorIcon sx={{ fontSize: 17, color: 'error.main' }} />,
  dirty: (
    <Box sx={{ display: 'flex', gap: '3px' }}>
      <Dot delay={0} />
      <Dot delay={0.15} />
      <Dot delay={0.3} />
    </Box>
  ),
  saved: <SuccessIcon sx={{ fontSize: 17, color: 'text.disabled' }} />,
  new: <Dot />,
};
