/*
 * Has a recording transcribed and hands the words to onText, while a status drives the button's
 * look. An error falls back to idle after a moment; done stays and allows another run.
 */
import { useEffect, useState } from 'react';
import { transcribeRecording } from '../../../api/transcribeRecording';
import { TranscribeIcon } from '../../../icons/commandIcons';
import { reportFailure } from '../../../ui/notify/notify';

const FAILURE_MS = 2000;

interface TranscribeButtonProps {
  readonly address: string;
  readonly onText: (text: string) => void;
}

/** Has a recording written down. */
export function TranscribeButton({ address, onText }: TranscribeButtonProps) {
  const [status, setStatus] = useState<'idle' | 'loading' | 'done' | 'error'>('idle');
  useEffect(() => {
    if (status !== 'error') return;
    const timer = setTimeout(() => setStatus('idle'), FAILURE_MS);
    return () => clearTimeout(timer);
  }, [status]);

  const transcribe = async () => {
    setStatus('loading');
    // A rejection is reported and leaves no text. An empty transcript ends in the same error
    // status, but without a report.
    const text = await transcribeRecording(address).catch((error) => reportFailure(error, '转文字'));
    setStatus(text ? 'done' : 'error');
    // This also runs after the button was unmounted, so the receiver has to cope with an editor
    // that is gone.
    if (text) onText(text);
  };
  return (
    <button
      type="button"
      className="media-transcribe"
      data-status={status}
      title={status === 'done' ? '重新转文字' : '转文字'}
      disabled={status === 'loading'}
      onMouseDown={(event) => event.preventDefault()}
      onClick={transcribe}
    >
      <TranscribeIcon />
    </button>
  );
}
