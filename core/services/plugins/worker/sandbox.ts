import { readFileSync, realpathSync } from 'node:fs';
import path from 'node:path';
import vm from 'node:vm';
import { isInside } from '../../../utils/files/isInside';
import type { WorkerStart } from '../messages';
import type { PluginLogger } from './logger';
import { ModuleLoader } from './ModuleLoader';

/**
 * Code made from text belongs to whichever file called `eval`. Handed over as a callback, that would be this one, and
 * its `import()` loads any module of Node.js.
 */
const codeGeneration = { strings: false };

/** Runs the plugin's script in a context that holds nothing but what is handed in here. */
export function runEntry(start: WorkerStart, runtime: object, logger: PluginLogger): void {
  const { pluginId, pluginPath, manifest, timeout } = start;
  const filename = realpathSync(path.join(pluginPath, manifest.entry));
  if (!isInside(realpathSync(pluginPath), filename)) throw new Error(`模块路径越界: ${manifest.entry}`);
  const script = new vm.Script(readFileSync(filename, 'utf8'), { filename });

  const context = vm.createContext(Object.create(null), { name: `Zezar-plugin-${pluginId}`, codeGeneration });
  const sdkFacade = Object.freeze({ ...runtime });
  const loader = new ModuleLoader(context, path.dirname(filename), sdkFacade);
  const module = loader.createModule();
  Object.assign(context, createTimers(), {
    global: vm.runInContext('globalThis', context),
    module,
    exports: loader.createModule().exports,
    require: loader.createSandboxRequire(filename),
    __filename: filename,
    __dirname: path.dirname(filename),
    console: { ...logger, log: logger.info },
    runtime: sdkFacade,
    Buffer,
    process: describeProcess(pluginPath),
  });

  const load = () => {
    script.runInContext(context, { displayErrors: false });
    const exported: unknown = module.exports || context.exports;
    if (typeof exported === 'function') exported(runtime);
  };
  // The limit covers the exported function too: many plugins do all their loading in it.
  vm.runInNewContext(
    'load()',
    { load },
    { timeout, displayErrors: false, contextCodeGeneration: codeGeneration },
  );
}

/** Their handles are numbers: a timer object is linked to all other timers of the thread. */
function createTimers() {
  const starting =
    (start: (run: () => void, delay: number) => NodeJS.Timeout) =>
    (callback: unknown, delay?: unknown, ...args: unknown[]) => {
      if (typeof callback !== 'function') throw new TypeError('定时器的回调必须是 function');
      return Number(start(() => callback(...args), Number(delay) || 0));
    };
  const clear = (handle: unknown) => clearTimeout(Number(handle));
  return {
    setTimeout: starting(setTimeout),
    setInterval: starting(setInterval),
    clearTimeout: clear,
    clearInterval: clear,
  };
}

function describeProcess(pluginPath: string) {
  const { pid, platform, versions } = process;
  return { env: {}, argv: [], pid, platform, versions: { ...versions }, cwd: () => pluginPath };
}
