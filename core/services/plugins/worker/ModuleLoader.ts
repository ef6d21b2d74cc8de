import { readFileSync } from 'node:fs';
import { createRequire, isBuiltin } from 'node:module';
import path from 'node:path';
import vm from 'node:vm';
import { isInside } from '../../../utils/files/isInside';

const SDK = '@zezar/sdk';
const MODULE_PARAMETERS = ['exports', 'require', 'module', '__filename', '__dirname'];

interface Module {
  exports: unknown;
}

/** `require` for a plugin: its own files, run in its own context, and the interface. Nothing else. */
export class ModuleLoader {
  private readonly cache: Record<string, Module> = Object.create(null);
  /** The context's own, so that what it makes is an ordinary object to the plugin. */
  private readonly parseJson: (text: string) => unknown;

  constructor(
    private readonly context: vm.Context,
    private readonly folder: string,
    private readonly sdkFacade: object,
  ) {
    this.parseJson = vm.runInContext('JSON.parse', context);
  }

  createModule(): Module {
    return { exports: this.parseJson('{}') };
  }

  createSandboxRequire(askingFile: string) {
    const resolve = (request: unknown) => this.resolve(String(request), askingFile);
    const require = (request: unknown) => (request === SDK ? this.sdkFacade : this.load(resolve(request)));
    return Object.assign(require, { resolve, cache: this.cache });
  }

  private resolve(request: string, askingFile: string): string {
    if (request.startsWith('node:') || isBuiltin(request)) {
      throw new Error(`插件中不允许直接加载内置模块: ${request}`);
    }
    const confine = (file: string) => {
      if (!isInside(this.folder, file)) throw new Error(`模块路径越界: ${request}`);
      return file;
    };
    // First as written, so that the refusal doesn't tell whether a file outside exists; then with links followed.
    confine(path.resolve(path.dirname(askingFile), request));
    return confine(createRequire(askingFile).resolve(request));
  }

  private load(filename: string): unknown {
    const known = this.cache[filename];
    if (known) return known.exports;

    // Entered before it runs: two files may ask for each other.
    const module = this.createModule();
    this.cache[filename] = module;
    try {
      this.evaluate(filename, module);
    } catch (error) {
      delete this.cache[filename];
      throw error;
    }
    return module.exports;
  }

  private evaluate(filename: string, module: Module): void {
    const text = readFileSync(filename, 'utf8').replace(/^\uFEFF/, '');
    if (path.extname(filename) === '.json') {
      module.exports = this.parseJson(text);
      return;
    }
    const run = vm.compileFunction(text, MODULE_PARAMETERS, { filename, parsingContext: this.context });
    const args = [
      module.exports,
      this.createSandboxRequire(filename),
      module,
      filename,
      path.dirname(filename),
    ];
    Reflect.apply(run, module.exports, args);
  }
}
