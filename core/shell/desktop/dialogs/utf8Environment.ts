import { runCommand } from '../program/runCommand';

/**
 * The environment for a program that takes or gives names in Chinese. Where the user's locale is not UTF-8, or is set
 * but not installed, such names would be refused or come back as question marks.
 */
export async function makeUtf8Environment(env: NodeJS.ProcessEnv): Promise<NodeJS.ProcessEnv> {
  const { output } = await runCommand('locale', ['charmap'], { env }).catch(() => ({ output: 'UTF-8' }));
  return output.trim() === 'UTF-8' ? env : { ...env, LC_ALL: 'C.UTF-8' };
}
