import type { CSSObject, Theme } from '@mui/material/styles';
import { useStore } from 'zustand';
import { StopIcon } from '../../icons/assistantIcons';
import { MicrophoneIcon } from '../../icons/composerIcons';
import { CompactIconButton, type CompactIconButtonProps } from '../CompactIconButton';
import { sxList } from '../styles/sxList';
import type { RecordingTarget } from './Recording';
import { voiceRecorder } from './VoiceRecorder';

interface VoiceRecordButtonProps extends Pick<CompactIconButtonProps, 'sx' | 'tabIndex'> {
  /** Asked when a recording starts. */
  readonly findTarget: () => RecordingTarget;
  /** A recording that runs can be stopped all the same. */
  readonly disabled?: boolean;
}

/** One click starts a recording, the next one ends it, wherever it was started. */
export function VoiceRecordButton({ findTarget, disabled = false, sx, tabIndex }: VoiceRecordButtonProps) {
  const { startedAt, isTranscribing } = useStore(voiceRecorder.store);
  const isRecording = startedAt !== undefined;
  const isBusy = isTranscribing && !isRecording;
  const title = isRecording ? '点击停止' : '录音';
  return (
    <CompactIconButton
      title={isBusy ? `${title}（转文字中…）` : title}
      tabIndex={tabIndex}
      disabled={!isRecording && disabled}
      onClick={() => voiceRecorder.toggle(findTarget)}
      sx={[...sxList(sx), isRecording && recordingSx, isBusy && transcribingSx]}
    >
      {isRecording ? <StopIcon /> : <MicrophoneIcon />}
    </CompactIconButton>
  );
}

/** Outweighs the colours that a toolbar gives its buttons. */
const ABOVE_ALL = '&&&&';

function recordingSx({ palette }: Theme): CSSObject {
  return { [ABOVE_ALL]: { color: palette.common.white, backgroundColor: palette.error.main } };
}

function transcribingSx({ palette }: Theme): CSSObject {
  return {
    [ABOVE_ALL]: { color: palette.iconAccent, backgroundColor: palette.action.selected },
    '@keyframes zezar-stt-pulse': { '50%': { opacity: 0.5 } },
    '@media (prefers-reduced-motion: no-preference)': {
      animation: 'zezar-stt-pulse 1.4s ease-in-out infinite',
    },
  };
}
