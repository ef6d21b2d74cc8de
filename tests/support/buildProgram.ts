import { execFileSync } from 'node:child_process';
import { inProject } from '../../scripts/paths.mjs';

/** Builds what is stale, so that a single test can be started by itself and sees the sources as they are. */
export function setup(): void {
  execFileSync(process.execPath, [inProject('scripts', 'build.mjs')], { stdio: 'inherit' });
}
