const PREFERRED_TYPES = ['audio/ogg;codecs=opus', 'audio/webm;codecs=opus'];
const BITS_PER_SECOND = 48_000;
const CHUNK_MS = 250;

export interface Microphone {
  readonly stop: () => void;
  /** Comes when the microphone is free again: after `stop`, or because it was unplugged. */
  readonly recording: Promise<Blob>;
}

/** Starts to record speech, and hands over each piece of it. When that fails, the microphone is left free. */
export async function openMicrophone(onPiece: (piece: Blob) => void): Promise<Microphone> {
  const stream = await navigator.mediaDevices.getUserMedia({
    audio: { channelCount: 1, sampleRate: 16_000 },
  });
  const release = () => {
    for (const track of stream.getTracks()) track.stop();
  };
  try {
    const { stop, recording } = record(stream, onPiece);
    return { stop, recording: recording.finally(release) };
  } catch (error) {
    release();
    throw error;
  }
}

const REASONS: Readonly<Record<string, string>> = {
  NotFoundError: '没有找到麦克风',
  NotAllowedError: '没有使用麦克风的权限',
  NotReadableError: '麦克风正被其他程序占用',
};

/** The browser says it in English. */
export function explainMicrophone(error: unknown): unknown {
  return (error instanceof Error && REASONS[error.name]) || error;
}

function record(stream: MediaStream, onPiece: (piece: Blob) => void): Microphone {
  const mimeType = PREFERRED_TYPES.find((type) => MediaRecorder.isTypeSupported(type));
  const recorder = new MediaRecorder(stream, { mimeType, audioBitsPerSecond: BITS_PER_SECOND });
  const chunks: Blob[] = [];
  recorder.ondataavailable = ({ data }) => {
    if (data.size === 0) return;
    chunks.push(data);
    onPiece(data);
  };
  const recording = new Promise<Blob>((resolve) => {
    // A recorder that has stopped forgets a type that it chose itself; its chunks don't.
    recorder.onstop = () =>
      resolve(new Blob(chunks, { type: recorder.mimeType || chunks[0]?.type || 'audio/webm' }));
  });
  recorder.start(CHUNK_MS);
  const stop = () => {
    if (recorder.state !== 'inactive') recorder.stop();
  };
  return { stop, recording };
}
