import { useEffect, useState } from 'react';
import { composerSmallIconButtonSx } from '../../../ui/styles/composer';
import { VoiceRecordButton } from '../../../ui/voice/VoiceRecordButton';
import { VoiceRecorder } from '../../../ui/voice/VoiceRecorder';
import type { Capture } from './Capture';

interface VoiceButtonProps {
  readonly capture: Capture;
  readonly disabled: boolean;
}

/** Adds a recording to the composer, and its words to the text. */
export function VoiceButton({ capture, disabled }: VoiceButtonProps) {
  const [recorder] = useState(() => createRecorder(capture));
  useEffect(() => recorder.mount(), [recorder]);
  return (
    <VoiceRecordButton
      recorder={recorder}
      disabled={disabled}
      sx={[composerSmallIconButtonSx, { marginBottom: '2px', '& .MuiSvgIcon-root': { fontSize: '20px' } }]}
    />
  );
}

function createRecorder(capture: Capture): VoiceRecorder {
  const recorder: VoiceRecorder = new VoiceRecorder(() => ({
    onAudioInsert: (path) => (recorder.isLeft ? capture.sendRecording(path) : capture.addRecording(path)),
    onTranscription: capture.addTranscript,
  }));
  return recorder;
}
