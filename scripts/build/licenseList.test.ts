/*
 * Checks the licence listing against the project's real lock file and `node_modules`, so the
 * packages must be installed first.
 */
import { expect, it } from 'vitest';
import { inProject } from '../paths.mjs';
import { listLicenses } from './licenseList.mjs';

it('lists what comes with the program, with its texts, and none of the tools', () => {
  const packages = listLicenses(inProject());
  const find = (wanted: string) => packages.find(({ name }) => name === wanted);
  expect(find('ws')).toMatchObject({
    license: 'MIT',
    repository: 'https://github.com/websockets/ws',
    text: expect.stringContaining('Permission is hereby granted'),
  });
  expect(find('scheduler')).toBeDefined(); // Only another package asks for it.
  expect(find('vitest')).toBeUndefined();
  // One version can lie in several folders; listed twice, it would leave the set smaller than the
  // list.
  expect(new Set(packages.map(({ name, version }) => `${name}@${version}`)).size).toBe(packages.length);
});
