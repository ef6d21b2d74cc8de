import { createRequire, Module } from 'node:module';
import type * as Transformers from '@huggingface/transformers';
import { errorMessage } from '../../../common/errorMessage';

export type Runtime = typeof Transformers;

const RUNTIME = '@huggingface/transformers';
const requireHere = createRequire(import.meta.url);

/** Whether the runtime is among this program's libraries. Loads nothing. */
export function isRuntimePresent(): boolean {
  return locate(requireHere, RUNTIME) !== undefined;
}

/**
 * For worker threads only: loading takes most of a second, and each inference holds its thread. Ending a thread in
 * the middle of an inference can abort the whole process, so its owner lets it finish first.
 */
export function loadRuntime(require = requireHere): Runtime {
  makeImagesOptional(require);
  const runtime: Runtime = require(RUNTIME);
  runtime.env.logLevel = runtime.LogLevel.ERROR;
  return runtime;
}

/** The runtime asks for its image library at once, and would not load where that was built for another processor. */
function makeImagesOptional(require: NodeJS.Require): void {
  const runtimeFile = locate(require, RUNTIME);
  const file = runtimeFile && locate(createRequire(runtimeFile), 'sharp');
  if (!file) return;
  try {
    require(file);
  } catch (error) {
    const placeholder = new Module(file);
    placeholder.exports = () => {
      throw new Error('Image processing is not available in this environment');
    };
    placeholder.loaded = true;
    require.cache[file] = placeholder;
    const [cause] = errorMessage(error).split('\n');
    console.warn('[Mem0] sharp was replaced by a placeholder, which does no harm to text embedding:', cause);
  }
}

function locate(require: NodeJS.Require, name: string): string | undefined {
  try {
    return require.resolve(name);
  } catch {
    return undefined;
  }
}
