/*
 * Plays a recording with a button, a slider and a time display in place of the browser's own
 * controls. The audio element leads: its events set isPlaying, and followPlayback reports into the
 * playback state, from which the slider and the display are drawn. What the user does goes the
 * other way, straight to the element.
 */
import { type MouseEventHandler, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { toPageAddress } from '../../../../common/addresses';
import { PauseIcon, PlayIcon } from '../../../icons/actionIcons';
import { fillSlider, installSliderStyle, loadLate } from '../../../markdown/preview/storedFiles/audioPlayer';
import { onSynced } from '../../../store/onSynced';
import { followPlayback, formatPlayback, NOT_STARTED } from '../../../utils/media/followPlayback';
import { TranscribeButton } from './TranscribeButton';

interface AudioPlayerViewProps {
  readonly src: string;
  readonly onTranscribed: (text: string) => void;
  readonly onContextMenu: MouseEventHandler;
}

export function AudioPlayerView({ src, onTranscribed, onContextMenu }: AudioPlayerViewProps) {
  const audioRef = useRef<HTMLAudioElement>(null);
  const sliderRef = useRef<HTMLInputElement>(null);
  const [playback, setPlayback] = useState(NOT_STARTED);
  // Follows the element's events and not the click, so the icon is right also after a pause or an
  // end that the button didn't cause.
  const [isPlaying, setIsPlaying] = useState(false);
  useLayoutEffect(installSliderStyle, []);
  // Whatever followPlayback returns serves as the effect's cleanup. It runs once per mount, as the
  // element stays the same until then.
  useLayoutEffect(() => (audioRef.current ? followPlayback(audioRef.current, setPlayback) : undefined), []);
  useEffect(() => onSynced(() => audioRef.current && loadLate(audioRef.current)), []);
  // Without a dependency list this runs after each render, because the slider's value and its max
  // both come from the playback state.
  useEffect(() => {
    if (sliderRef.current) fillSlider(sliderRef.current);
  });

  const toggle = () => {
    const audio = audioRef.current;
    // Before play, so that a recording whose file was missing at first gets another chance to
    // load.
    if (audio) loadLate(audio);
    // A recording that can't be played stays silent.
    if (audio?.paused) audio.play().catch(() => setIsPlaying(false));
    else audio?.pause();
  };
  const seek = (time: number) => {
    if (audioRef.current) audioRef.current.currentTime = time;
    // Moves the slider at once, without waiting for the element to report the new time.
    setPlayback({ ...playback, time });
  };
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset would bring the look and the rules of a form
    <div role="group" className="markdown-audio markdown-audio-controls" onContextMenu={onContextMenu}>
      {/* biome-ignore lint/a11y/useMediaCaption: a recording of the user's has none */}
      <audio
        ref={audioRef}
        preload="metadata"
        src={toPageAddress(src)}
        onPlaying={() => setIsPlaying(true)}
        onPause={() => setIsPlaying(false)}
        onEnded={() => setIsPlaying(false)}
      />
      <button
        type="button"
        className="markdown-audio-play"
        aria-label="播放暂停"
        onMouseDown={(event) => event.preventDefault()}
        onClick={toggle}
      >
        {isPlaying ? <PauseIcon /> : <PlayIcon />}
      </button>
      <input
        ref={sliderRef}
        type="range"
        className="md-ap-range"
        aria-label="播放进度"
        max={playback.length ?? 1}
        step={0.01}
        value={playback.time}
        onChange={({ target }) => seek(target.valueAsNumber)}
      />
      <span className="markdown-audio-time">{formatPlayback(playback)}</span>
      <TranscribeButton address={src} onText={onTranscribed} />
    </div>
  );
}
