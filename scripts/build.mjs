import { buildCore } from './build/buildCore.mjs';
import { buildPages } from './build/buildPages.mjs';
import { completeExtension } from './build/completeExtension.mjs';
import { core, pages } from './build/parts.mjs';
import { isStale, leaveStamp, takeStamp } from './build/staleness.mjs';
import { takeTurn } from './prepare/takeTurn.mjs';

// Builds what has changed since the last time: the parts that are named, or all.
const names = process.argv.slice(2);
await takeTurn();
completeExtension();
await Promise.all([isWanted(core) && build(core, buildCore), isWanted(pages) && build(pages, buildPages)]);

/** @param {import('./build/parts.mjs').Part} part */
function isWanted(part) {
  return (names.length === 0 || names.includes(part.name)) && isStale(part);
}

/**
 * @param {import('./build/parts.mjs').Part} part
 * @param {() => Promise<void>} run
 */
async function build(part, run) {
  console.log(`Building the ${part.name} ...`);
  const start = performance.now();
  const stamp = takeStamp(part);
  try {
    await run();
    leaveStamp(part.output, stamp);
    console.log(`Built the ${part.name} in ${((performance.now() - start) / 1000).toFixed(1)} s`);
  } catch (error) {
    console.error(`Building the ${part.name} failed. ${error instanceof Error ? error.message : error}`);
    process.exitCode = 1;
  }
}
