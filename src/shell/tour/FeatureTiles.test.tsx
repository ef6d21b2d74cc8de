/*
 * Renders the tiles against a fake core whose answers differ only in `contentProtection`, and
 * looks for the text that belongs to each. `findByText` goes on looking for a while, as the answer
 * comes later than the first render.
 */
import { act, screen } from '@testing-library/react';
import { it } from 'vitest';
import { startFakeCore } from '../../api/fakeCore';
import { renderInPage } from '../../theme/renderInPage';
import { FeatureTiles } from './FeatureTiles';

it.each([
  [true, /开启系统级内容保护/],
  [false, /当前系统不支持/],
])('promises hidden windows only where the system can hide them: %s', async (contentProtection, text) => {
  const abilities = { frameless: true, opacity: true, clickThrough: true, contentProtection };
  startFakeCore({ 'system:get-abilities': () => abilities });
  await act(async () => renderInPage(<FeatureTiles ofCanvas={false} />));
  await screen.findByText(text);
});
