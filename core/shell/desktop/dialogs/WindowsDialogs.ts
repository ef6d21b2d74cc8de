/*
 * Runs one fixed PowerShell script for each dialog, with the request as JSON on its input and the
 * answer as a base64 list on its output.
 */
import { runCommand } from '../program/runCommand';
import type { ChooseRequest, DialogProgram, MessageRequest } from './DialogProgram';
import { readAnswer } from './readAnswer';
import { WINDOWS_SCRIPT } from './windowsScript';

/**
 * `-EncodedCommand` expects base64 of UTF-16LE text, which also spares the script any quoting.
 */
const ARGUMENTS = [
  '-NoProfile',
  '-STA',
  '-OutputFormat',
  'Text',
  '-EncodedCommand',
  Buffer.from(WINDOWS_SCRIPT, 'utf16le').toString('base64'),
];

export class WindowsDialogs implements DialogProgram {
  constructor(private readonly env: NodeJS.ProcessEnv) {}

  async choose(request: ChooseRequest): Promise<readonly string[]> {
    return (await this.show(request)).map(String);
  }

  async ask(request: MessageRequest): Promise<number | undefined> {
    const [response] = await this.show(request);
    // An empty list gives undefined, so the caller falls back to `cancelId`.
    return typeof response === 'number' ? response : undefined;
  }

  private async show(request: ChooseRequest | MessageRequest): Promise<readonly unknown[]> {
    const { exitCode, output, errors } = await runCommand('powershell.exe', ARGUMENTS, {
      env: this.env,
      input: toAscii(JSON.stringify(request)),
    });
    if (exitCode !== 0) throw new Error(`The dialog could not be shown: ${errors.trim()}`);
    // Base64 is plain ASCII, so the console's encoding cannot change a file name.
    return readAnswer(Buffer.from(output, 'base64').toString('utf8'));
  }
}

/** Which encoding the input is read in depends on the computer. */
function toAscii(json: string): string {
  return json.replace(/[^\0-\x7f]/g, (unit) => `\\u${unit.charCodeAt(0).toString(16).padStart(4, '0')}`);
}
