/*
 * Builds a player for one recording out of an audio element, a play button, a slider and a time
 * text. The audio element holds the state: its playback reports move the slider and the text, and
 * its own events set the button's sign. The user's input goes the other way, from slider and
 * button to the audio element. How far the slider is filled travels through a CSS variable that
 * the shared style sheet reads.
 */
import { toPageAddress } from '../../../../common/addresses';
import { followPlayback, formatPlayback, NOT_STARTED } from '../../../utils/media/followPlayback';
import { makeElement } from '../makeElement';

export function createAudioPlayer(address: string): HTMLElement {
  installSliderStyle();
  const audio = makeElement('audio', { preload: 'metadata', src: toPageAddress(address) });
  const slider = makeElement('input', {
    type: 'range',
    className: 'md-ap-range',
    min: '0',
    max: '1',
    step: '0.01',
    value: '0',
    ariaLabel: '播放进度',
  });
  const time = makeElement('span', { className: 'markdown-audio-time' }, formatPlayback(NOT_STARTED));

  followPlayback(audio, (playback) => {
    // The maximum must come before the value, because a range input caps its value: with the
    // maximum still at 1, a time of 61 would end up as 1. While the length is unknown, the maximum
    // stays 1.
    slider.max = String(playback.length ?? 1);
    slider.value = String(playback.time);
    fillSlider(slider);
    time.textContent = formatPlayback(playback);
  });
  // Setting the value from a script fires no input event, so playback reports don't cause seeks.
  slider.addEventListener('input', () => {
    audio.currentTime = Number(slider.value);
    fillSlider(slider);
  });

  fillSlider(slider);
  const controls = makeElement('div', { className: 'markdown-audio-controls' });
  controls.append(createPlayButton(audio), slider, time);
  return makeElement('div', { className: 'markdown-audio' }, audio, controls);
}

/** For a recording whose file may have arrived since it was shown. */
export function loadLate(audio: HTMLAudioElement): void {
  // Calling load starts the element anew, which would break off a recording that plays well.
  if (audio.error) audio.load();
}

function createPlayButton(audio: HTMLAudioElement): HTMLButtonElement {
  const button = makeElement('button', { type: 'button', className: 'markdown-audio-play' });
  const show = (isPlaying: boolean) => {
    button.textContent = isPlaying ? '⏸' : '▶';
    button.ariaLabel = isPlaying ? '暂停' : '播放';
  };
  show(false);
  audio.addEventListener('play', () => show(true));
  audio.addEventListener('pause', () => show(false));
  audio.addEventListener('ended', () => show(false));
  button.addEventListener('click', () => {
    loadLate(audio);
    // A recording that can't be played stays silent, and the button as it is.
    if (audio.paused) audio.play().catch(() => show(false));
    else audio.pause();
  });
  return button;
}

export function fillSlider(slider: HTMLInputElement): void {
  // At 61 of 65.4 seconds this gives about 93.3%.
  const played = `${(Number(slider.value) / Number(slider.max)) * 100}%`;
  slider.style.setProperty('--played', played);
}

const STYLE_ID = '_md-audio-style';

/** The parts of a slider can be reached by a style sheet alone. */
export function installSliderStyle(): void {
  // All players share one style element, known by its id.
  if (document.getElementById(STYLE_ID)) return;
  document.head.append(makeElement('style', { id: STYLE_ID }, SLIDER_CSS));
}

/**
 * Both colours of the track meet at the same point, which makes a sharp edge there. The thumb's
 * margin centres it on the track: (4 - 12) / 2 = -4.
 */
const SLIDER_CSS = `
.md-ap-range {
  appearance: none;
  height: 16px;
  margin: 0;
  background: transparent;
  cursor: pointer;
}
.md-ap-range::-webkit-slider-runnable-track {
  height: 4px;
  border-radius: 2px;
  background: linear-gradient(
    to right,
    var(--zezar-primary, #1976d2) var(--played, 0%),
    rgba(120,120,128,.24) var(--played, 0%)
  );
}
.md-ap-range::-webkit-slider-thumb {
  appearance: none;
  width: 12px;
  height: 12px;
  margin-top: -4px;
  border-radius: 50%;
  background: var(--zezar-primary, #1976d2);
}
`;
