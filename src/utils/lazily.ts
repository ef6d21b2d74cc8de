import { type ComponentType, type LazyExoticComponent, lazy } from 'react';

/** A component whose module is loaded when it is first drawn: `lazily(() => import('./Clock'), 'Clock')`. */
export function lazily<Name extends string, Props>(
  load: () => Promise<{ readonly [Key in Name]: ComponentType<Props> }>,
  name: Name,
): LazyExoticComponent<ComponentType<Props>> {
  return lazy(async () => ({ default: (await load())[name] }));
}
