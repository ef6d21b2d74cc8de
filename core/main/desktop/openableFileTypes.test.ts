/*
 * Checks which file types are open to the program after a start, given the stored choice and the
 * stored list of types known when it was made.
 */
import { afterEach, expect, it } from 'vitest';
import { SettingDAO } from '../../dao/SettingDAO';
import { useTestDatabase } from '../../dao/testDatabase';
import {
  FILE_TYPES,
  getEnabledFileTypes,
  setEnabledFileTypes,
} from '../../services/externalFiles/ExternalFileService';
import { restoreOpenableFileTypes } from './openableFileTypes';

const ALL = FILE_TYPES.map(({ id }) => id);
const settings = new SettingDAO(useTestDatabase());

// The enabled types outlive a test, being kept by the service's module, so each test hands them
// back complete.
afterEach(() => void setEnabledFileTypes(ALL));

it.each([
  ['nothing was chosen', undefined, undefined, ALL],
  ['every type was switched off', '', ALL.join(','), []],
  [
    'the choice is older than some types',
    'text',
    undefined,
    ['text', 'word', 'spreadsheet', 'presentation', 'pdf', 'ebook'],
  ],
])('starts with the right types when %s', (_case, chosen, known, enabled) => {
  // An undefined column writes nothing, which leaves that setting missing.
  if (chosen !== undefined) settings.set('openable_file_types', chosen, 'string');
  if (known !== undefined) settings.set('openable_file_types_known', known, 'string');

  restoreOpenableFileTypes(settings);

  expect(getEnabledFileTypes()).toEqual(enabled);
});
