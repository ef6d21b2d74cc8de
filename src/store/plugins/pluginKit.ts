export interface PluginKit {
  readonly Mui: typeof import('@mui/material');
  readonly Styles: typeof import('@mui/material/styles');
}

let loaded: PluginKit | undefined;

/** Plugins get the whole interface kit, which is too large to load at the start for everybody. */
export async function loadPluginKit(): Promise<PluginKit> {
  const [Mui, Styles] = await Promise.all([import('@mui/material'), import('@mui/material/styles')]);
  loaded ??= { Mui, Styles };
  return loaded;
}

/** It is there before the first view or window of a plugin runs. */
export function findPluginKit(): PluginKit | undefined {
  return loaded;
}
