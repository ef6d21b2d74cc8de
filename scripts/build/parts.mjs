import { readFileSync } from 'node:fs';
import { inProject } from '../paths.mjs';

/**
 * What is built on its own: from which sources (files and folders) into which folder. What a source may be made of
 * counts as one too: the packages, and the scripts themselves.
 *
 * @typedef {object} Part
 * @property {string} name
 * @property {string[]} sources
 * @property {string} output
 */

const sharedSources = ['common', 'package-lock.json', 'tsconfig.base.json', 'scripts/build'];

/** @type {Part} */
export const core = {
  name: 'core',
  sources: [...sharedSources, 'core'].map((source) => inProject(source)),
  output: inProject('dist-core'),
};

/** @type {Part} */
export const pages = {
  name: 'pages',
  sources: [...sharedSources, 'src', 'build/logo.svg', 'vite.config.ts'].map((source) => inProject(source)),
  output: inProject('dist'),
};

/** What each process and thread of the core begins with. */
export const ignoreLostOutput = readFileSync(inProject('core/utils/ignoreLostOutput.mjs'), 'utf8');
