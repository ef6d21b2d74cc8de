import type { FileFilter } from '../../types/dialogs';
import { type CommandResult, runCommand } from '../program/runCommand';
import {
  type ChooseRequest,
  type DialogProgram,
  joinStart,
  type MessageRequest,
  putDefaultFirst,
} from './DialogProgram';

/** The usual | and the line feed may stand in a file name. */
const SEPARATOR = '\x1f';

/** The dialogs of GNOME and most other Linux desktops. */
export class Zenity implements DialogProgram {
  constructor(private readonly env: NodeJS.ProcessEnv) {}

  async choose(request: ChooseRequest): Promise<readonly string[]> {
    const { kind, isMultiple, filters } = request;
    const args = ['--file-selection', ...describeWindow(request)];
    if (kind === 'folder') args.push('--directory');
    if (kind === 'save') args.push('--save', '--confirm-overwrite');
    if (isMultiple) args.push('--multiple', `--separator=${SEPARATOR}`);
    args.push(`--filename=${joinStart(request)}`);
    if (kind !== 'folder') args.push(...filters.map((filter) => `--file-filter=${formatFilter(filter)}`));

    // Unlike its boxes, its file dialogs ignore what they are attached to.
    const { exitCode, output } = await this.show(args, request.keepInFront);
    if (exitCode !== 0) return [];
    const paths = output.replace(/\n$/, '').split(SEPARATOR);
    const readable = paths.filter((path) => path !== '(null)');
    if (readable.length === 0) throw new Error('The name of the file is not valid text');
    return readable;
  }

  async ask(request: MessageRequest): Promise<number | undefined> {
    const { type, text, buttons, cancelId } = request;
    const [first = 0, ...others] = putDefaultFirst(request);
    // Only the question has a second button of its own, which stands for closing the box as well.
    const isQuestion = type === 'question' && others.includes(cancelId);
    const kind = isQuestion ? 'question' : type === 'error' || type === 'warning' ? type : 'info';
    const extra = isQuestion ? others.filter((index) => index !== cancelId) : others;
    // In these labels an underscore marks the key to press.
    const extraLabels = extra.map((index) => buttons[index]?.replaceAll('_', '__'));

    const args = [`--${kind}`, '--no-markup', `--text=${text}`, ...describeWindow(request)];
    if (buttons.length > 0) args.push(`--ok-label=${buttons[first]}`);
    if (isQuestion) args.push(`--cancel-label=${buttons[cancelId]}`);
    args.push(...extraLabels.map((label) => `--extra-button=${label}`));

    const { exitCode, output } = await this.show(args);
    return exitCode === 0 ? first : extra[extraLabels.indexOf(output.replace(/\n$/, ''))];
  }

  private async show(args: readonly string[], started?: (processId: number) => void): Promise<CommandResult> {
    const result = await runCommand('zenity', args, { env: this.env, started });
    const isAnswer = result.exitCode === 0 || result.exitCode === 1;
    if (isAnswer && !result.errors.includes('cannot open display')) return result;
    throw new Error(`The dialog could not be shown: ${result.errors.trim()}`);
  }
}

function describeWindow({ title, parent }: ChooseRequest | MessageRequest): string[] {
  const args = ['--modal'];
  if (title) args.push(`--title=${title}`);
  if (parent !== undefined) args.push(`--attach=${parent}`);
  return args;
}

/** Patterns tell upper from lower case, but cameras write .JPG. */
function formatFilter({ name, extensions }: FileFilter): string {
  const ignoreCase = (extension: string) =>
    extension.replace(/[a-z]/gi, (letter) => `[${letter.toLowerCase()}${letter.toUpperCase()}]`);
  const patterns = extensions.map((extension) => (extension === '*' ? '*' : `*.${ignoreCase(extension)}`));
  return `${name.replaceAll('|', ' ')} | ${patterns.join(' ')}`;
}
