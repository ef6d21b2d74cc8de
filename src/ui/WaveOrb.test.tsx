/*
 * Checks which figure the sphere shows for ordinary, out-of-range and unusable percentages, and
 * whether it turns white once the liquid has risen.
 */
import { act, screen } from '@testing-library/react';
import { expect, it } from 'vitest';
import { renderInPage } from '../theme/renderInPage';
import { WaveOrb } from './WaveOrb';

// 51.6 reads 52% but stays coloured: the text is rounded, while the comparison with the level of
// 52 is not.
it.each([
  [120, '100%', true],
  [52, '52%', true],
  [51.6, '52%', false],
  [-5, '0%', false],
  [Number.NaN, '—', false],
])('shows %d as %s, in white: %s', async (percent, text, isWhite) => {
  renderInPage(<WaveOrb percent={percent} />);
  await act(() => new Promise(requestAnimationFrame));
  expect(getComputedStyle(screen.getByText(text)).color === 'rgb(255, 255, 255)').toBe(isWhite);
});
