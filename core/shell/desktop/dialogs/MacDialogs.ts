/*
 * Hands each request as JSON to one script run by `osascript` and reads a list back: the chosen
 * paths, or the index of the pressed button as its first item.
 */
import { runCommand } from '../program/runCommand';
import type { ChooseRequest, DialogProgram, MessageRequest } from './DialogProgram';
import { MAC_SCRIPT } from './macScript';
import { readAnswer } from './readAnswer';

export class MacDialogs implements DialogProgram {
  constructor(private readonly env: NodeJS.ProcessEnv) {}

  async choose(request: ChooseRequest): Promise<readonly string[]> {
    return (await this.show(request)).map(String);
  }

  async ask(request: MessageRequest): Promise<number | undefined> {
    const [response] = await this.show(request);
    return Number(response);
  }

  private async show(request: ChooseRequest | MessageRequest): Promise<readonly unknown[]> {
    // `JSON.stringify` drops functions and undefined fields, so `keepInFront` never reaches the
    // script.
    const args = ['-l', 'JavaScript', '-e', MAC_SCRIPT, JSON.stringify(request)];
    const { exitCode, output, errors } = await runCommand('osascript', args, { env: this.env });
    // Cancelling must therefore end with code 0 and an empty list.
    if (exitCode !== 0) throw new Error(`The dialog could not be shown: ${errors.trim()}`);
    return readAnswer(output);
  }
}
