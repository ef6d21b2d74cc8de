/*
 * Checks which icon a plugin command gets by comparing the drawn markup with that of the expected
 * icon, and that an address becomes an image.
 */
import { expect, it } from 'vitest';
import { ZezarPluginIcon } from '../icons/appIcons';
import { DiceIcon, RocketIcon } from '../icons/pluginIcons';
import { renderInPage } from '../theme/renderInPage';
import { renderPluginCommandIcon } from './renderPluginCommandIcon';

// The space and capital in "Rocket " show that names are trimmed and matched in any case. An
// unknown name and a missing one end at the same plugin icon.
it.each([
  [undefined, ZezarPluginIcon],
  ['Rocket ', RocketIcon],
  ['shuffle', DiceIcon],
  ['no such icon', ZezarPluginIcon],
  [<DiceIcon key="dice" />, DiceIcon],
])('draws %o', (icon, Icon) => {
  const { container: drawn } = renderInPage(renderPluginCommandIcon({ icon }));
  const { container: wanted } = renderInPage(<Icon fontSize="small" />);
  expect(drawn.innerHTML).toBe(wanted.innerHTML);
});

it('draws an image by its address', () => {
  const { getByRole } = renderInPage(renderPluginCommandIcon({ icon: './icon.png', commandId: 'draw' }));
  expect(getByRole('img', { name: 'draw' }).getAttribute('src')).toBe('./icon.png');
});
