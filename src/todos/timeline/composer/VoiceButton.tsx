/*
 * Connects the shared record button to a Capture: the finished audio goes in through insert, and
 * its words follow separately through addTranscript.
 */
import { useStore } from '../../../store/useStore';
import { notifyInfo } from '../../../ui/notify/notify';
import { composerSmallIconButtonSx } from '../../../ui/styles/composer';
import type { RecordingTarget } from '../../../ui/voice/Recording';
import { VoiceRecordButton } from '../../../ui/voice/VoiceRecordButton';
import { voiceRecorder } from '../../../ui/voice/VoiceRecorder';
import type { Capture } from './Capture';

interface VoiceButtonProps {
  readonly capture: Capture;
  readonly disabled: boolean;
}

/** Adds a recording to the composer, and its words to the text. They wait there when it is out of sight by then. */
export function VoiceButton({ capture, disabled }: VoiceButtonProps) {
  const insert = (path: string) => {
    // A closing window leaves no time for a draft to be sent by hand, so the promise of sending is
    // returned to the caller.
    if (voiceRecorder.isWindowClosing) return capture.sendRecording(path);
    capture.addRecording(path);
    if (useStore.getState().currentView !== 'timeline') notifyInfo('录音已放进时间轴的输入框');
  };
  // Both callbacks belong to the same capture. addTranscript can be passed bare because it is an
  // arrow field.
  const findTarget = (): RecordingTarget => ({
    onAudioInsert: insert,
    onTranscription: capture.addTranscript,
  });
  return (
    <VoiceRecordButton
      findTarget={findTarget}
      disabled={disabled}
      sx={[composerSmallIconButtonSx, { marginBottom: '2px', '& .MuiSvgIcon-root': { fontSize: '20px' } }]}
    />
  );
}
