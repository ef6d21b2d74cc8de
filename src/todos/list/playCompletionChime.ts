/** A major chord, from G5 upwards. */
const TONES_HZ = [783.99, 987.77, 1174.66, 1567.98];
const SECONDS = { between: 0.05, rise: 0.02, ring: 1.5 } as const;
/**
 * The last tone starts at 3 × 0.05 = 0.15 s and stops at 1.65 s, so closing at 1.8 s cuts nothing
 * off.
 */
const CLOSE_MS = 1800;

/** Little bells, for a todo that is completed at Christmas. */
export function playCompletionChime(): void {
  // Without Web Audio it stays silent and doesn't throw.
  if (typeof AudioContext === 'undefined') return;
  const context = new AudioContext();
  for (const [index, frequency] of TONES_HZ.entries()) {
    const start = context.currentTime + index * SECONDS.between;
    const tone = new OscillatorNode(context, { type: 'sine', frequency });
    // Starts mute to avoid a click. The exponential fall ends at 0.001, since it can't reach zero.
    const volume = new GainNode(context, { gain: 0 });
    volume.gain
      .setValueAtTime(0, start)
      .linearRampToValueAtTime(0.3, start + SECONDS.rise)
      .exponentialRampToValueAtTime(0.001, start + SECONDS.ring);
    tone.connect(volume).connect(context.destination);
    tone.start(start);
    tone.stop(start + SECONDS.ring);
  }
  setTimeout(() => void context.close(), CLOSE_MS);
}
