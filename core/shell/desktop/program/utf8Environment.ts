import { runCommand } from './runCommand';

/**
 * The environment for a program that takes or gives names in Chinese. Where the user's locale is not UTF-8, or is set
 * but not installed, such names would be refused or come back as question marks.
 */
export async function makeUtf8Environment(env: NodeJS.ProcessEnv): Promise<NodeJS.ProcessEnv> {
  const answer = await runCommand('locale', ['charmap'], { env }).catch(() => undefined);
  // It complains of any part that is missing, such as LC_TIME, and programs then go without the whole locale.
  const isSound = answer?.output.trim() === 'UTF-8' && answer.errors === '';
  return isSound ? env : { ...env, LC_ALL: 'C.UTF-8' };
}
