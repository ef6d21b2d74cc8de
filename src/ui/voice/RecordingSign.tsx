import ButtonBase from '@mui/material/ButtonBase';
import type { CSSObject, Theme } from '@mui/material/styles';
import Tooltip from '@mui/material/Tooltip';
import { useEffect, useState } from 'react';
import { useStore } from 'zustand';
import { StopIcon } from '../../icons/assistantIcons';
import { formatElapsed } from '../../utils/time/clockTexts';
import { voiceRecorder } from './VoiceRecorder';

/** Tells in every view that the microphone is on, and for how long. A click ends the recording. */
export function RecordingSign() {
  const startedAt = useStore(voiceRecorder.store, (state) => state.startedAt);
  return startedAt !== undefined && <Sign startedAt={startedAt} />;
}

function Sign({ startedAt }: { readonly startedAt: number }) {
  const [now, setNow] = useState(startedAt);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 1000);
    return () => clearInterval(timer);
  }, []);
  return (
    <Tooltip title="停止录音">
      <ButtonBase aria-label="停止录音" onClick={voiceRecorder.stop} sx={signSx}>
        <StopIcon />
        {formatElapsed(Math.max(0, Math.floor((now - startedAt) / 1000)))}
      </ButtonBase>
    </Tooltip>
  );
}

function signSx({ palette }: Theme): CSSObject {
  return {
    height: '22px',
    marginInline: '4px',
    paddingInline: '6px 8px',
    gap: '3px',
    borderRadius: '11px',
    fontSize: '12px',
    lineHeight: 1,
    fontVariantNumeric: 'tabular-nums',
    // Stronger than what the title bar gives its buttons while a texture or wallpaper shows.
    '&&&&': { color: palette.common.white },
    // The lighter red of the dark theme would swallow the small digits.
    backgroundColor: palette.error.dark,
    '&:hover': { backgroundColor: palette.error.main },
    '& .MuiSvgIcon-root': { fontSize: '14px' },
  };
}
