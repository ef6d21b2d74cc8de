/*
 * Checks the version of Node.js first, then installs what the tests need, runs them and turns
 * their result into the exit code.
 */
import { requireNode } from './prepare/requireNode.mjs';

requireNode();
test();

/** `npm test`: puts in place what is missing, then checks everything. */
async function test() {
  // Static imports would load before requireNode runs, and an old Node.js might fail on them
  // without its plain sentence.
  const { endWithNpm } = await import('./endWithNpm.mjs');
  const { canRunWindowsBuilds } = await import('./prepare/canRunWindowsBuilds.mjs');
  const { installNodePackages, installWindowsBuilds } = await import('./prepare/nodePackages.mjs');
  const { installTestTools } = await import('./prepare/systemPackages.mjs');
  const { runAllSteps } = await import('./test/runAllSteps.mjs');
  endWithNpm();
  installTestTools();
  await installNodePackages();
  if (canRunWindowsBuilds) await installWindowsBuilds();
  process.exitCode = (await runAllSteps()) ? 0 : 1;
}
