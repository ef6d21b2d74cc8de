// Loaded under Wine before anything else, in each thread: what is built for Linux, and what Wine lacks.
const childProcess = require('node:child_process');
const { registerHooks, syncBuiltinESMExports } = require('node:module');
const { pathToFileURL } = require('node:url');

// The project's packages are built for Linux, those beside this file for Windows.
const parentURL = pathToFileURL(__filename).href;
registerHooks({
  resolve(name, context, next) {
    if (name !== 'better-sqlite3' && name !== 'koffi') return next(name, context);
    if (name === process.env.MISSING_PACKAGE) throw new Error(`${name} is missing`);
    // What is required is looked for from the file that asks, whatever stands here.
    return context.conditions.includes('require')
      ? { url: pathToFileURL(require.resolve(name)).href, shortCircuit: true }
      : next(name, { ...context, parentURL });
  },
});

// There is no Windows build of the browser, and the PowerShell of Wine does nothing.
const { spawn } = childProcess;
childProcess.spawn = (program, args, options) => {
  if (/powershell/i.test(program)) return spawn('C:\\missing.exe', args, options);
  if (program !== process.env.ZEZAR_BROWSER) return spawn(program, args, options);
  return spawn(process.execPath, [require.resolve('./browserPipe.cjs'), JSON.stringify(args)], options);
};
syncBuiltinESMExports();
