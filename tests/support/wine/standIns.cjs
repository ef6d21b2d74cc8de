// Loaded under Wine before anything else, in each thread: the project's packages are built for Linux, those beside this
// file for Windows.
const { registerHooks } = require('node:module');
const { pathToFileURL } = require('node:url');

const parentURL = pathToFileURL(__filename).href;
registerHooks({
  resolve(name, context, next) {
    if (name !== 'better-sqlite3' && name !== 'koffi') return next(name, context);
    // What is required is looked for from the file that asks, whatever stands here.
    return context.conditions.includes('require')
      ? { url: pathToFileURL(require.resolve(name)).href, shortCircuit: true }
      : next(name, { ...context, parentURL });
  },
});
