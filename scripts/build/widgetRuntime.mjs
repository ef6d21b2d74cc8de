import { readFileSync } from 'node:fs';
import { inProject } from '../paths.mjs';

/** By their name in the built core. Several packages hide these files from imports, so they are read by their path. */
const SOURCES = {
  'base.css': 'core/services/widgets/runtime/base.css',
  'lib/preact.js': 'node_modules/htm/preact/standalone.umd.js',
  'lib/dayjs.js': 'node_modules/dayjs/dayjs.min.js',
  'lib/marked.js': 'node_modules/marked/lib/marked.umd.js',
  'lib/ts-fsrs.js': 'node_modules/ts-fsrs/dist/index.umd.js',
  'lib/sortablejs.js': 'node_modules/sortablejs/Sortable.min.js',
  'lib/chart.js': 'node_modules/chart.js/dist/chart.umd.min.js',
};

/** What widgets load as it is. */
export function readWidgetRuntimeFiles() {
  return Object.entries(SOURCES).map(([name, source]) => ({
    name: `widget-runtime/${name}`,
    contents: readFileSync(inProject(source)),
  }));
}
