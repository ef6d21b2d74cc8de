/*
 * Shows dialogs by running `kdialog` and reading its exit code and printed output. `choose` and
 * `ask` both build an argument list that starts with what `describeWindow` returns, then hand it
 * to `show`, which tells an answer from a failure. Files come back as addresses that are decoded
 * to paths, a folder as a plain path. Buttons are reordered with the default first, so an answer
 * has to be mapped back to the caller's index.
 */
import { fileURLToPath } from 'node:url';
import { type CommandResult, runCommand } from '../program/runCommand';
import {
  type ChooseRequest,
  type DialogProgram,
  joinStart,
  type MessageRequest,
  putDefaultFirst,
} from './DialogProgram';

/**
 * Used for boxes with one button or none; two buttons make a yes/no box and more make a menu.
 * `satisfies` makes the compiler demand an entry for each message type.
 */
const BOXES = {
  none: '--msgbox',
  info: '--msgbox',
  question: '--msgbox',
  warning: '--sorry',
  error: '--error',
} satisfies Record<MessageRequest['type'], string>;

/** The dialogs of KDE. */
export class Kdialog implements DialogProgram {
  constructor(private readonly env: NodeJS.ProcessEnv) {}

  async choose(request: ChooseRequest): Promise<readonly string[]> {
    const { kind, isMultiple, filters } = request;
    const start = joinStart(request);
    const patterns = filters.map(({ name, extensions }) => {
      const list = extensions.map((extension) => (extension === '*' ? '*' : `*.${extension}`));
      return `${name} (${list.join(' ')})`;
    });

    const args = describeWindow(request);
    if (kind === 'folder') args.push('--getexistingdirectory', start);
    // As addresses, because a file name may hold the line feed that stands between two of them.
    else args.push(kind === 'save' ? '--getsaveurl' : '--getopenurl', start, patterns.join('\n'));
    if (isMultiple) args.push('--multiple', '--separate-output');

    const { exitCode, output } = await this.show(args);
    // 1 and 2 get past `show` as well, and count as cancelled here.
    if (exitCode !== 0) return [];
    // Takes off just the one line feed that ends the output, so a folder whose own name ends with
    // one keeps it.
    const answer = output.replace(/\n$/, '');
    return kind === 'folder' ? [answer] : answer.split('\n').map((address) => fileURLToPath(address));
  }

  async ask(request: MessageRequest): Promise<number | undefined> {
    const order = putDefaultFirst(request);
    // In a Qt label a single & marks the shortcut key, so a literal one is doubled.
    const labels = order.map((index) => request.buttons[index]?.replaceAll('&', '&&'));
    const text = formatText(request.text);
    const args = describeWindow(request);

    if (order.length > 2) {
      // The tags are the caller's own indices, so the printed tag is the answer and needs no
      // mapping through `order`. The `--` keeps a label that begins with a dash from being read as
      // an option.
      const list = order.flatMap((index) => [String(index), request.buttons[index] ?? '']);
      const { exitCode, output } = await this.show([...args, '--menu', text, '--', ...list]);
      return exitCode === 0 ? Number(output) : undefined;
    }

    const [first, second] = labels;
    if (second !== undefined) {
      args.push(request.type === 'warning' ? '--warningyesno' : '--yesno', text);
      args.push('--yes-label', first ?? '', '--no-label', second);
    } else {
      args.push(BOXES[request.type], text);
      if (first !== undefined) args.push('--ok-label', first);
    }
    const { exitCode } = await this.show(args);
    // Exit code 0 is the first label and 1 the second: with buttons A and B and `defaultId` 1,
    // `order` is [1, 0], so 0 gives B and 1 gives A. Code 2 lies outside `order` and gives
    // undefined, as does -1.
    return order[exitCode ?? -1];
  }

  private async show(args: readonly string[]): Promise<CommandResult> {
    const result = await runCommand('kdialog', args, { env: this.env });
    // Higher codes, or none at all, mean that no answer was given; the error output then becomes
    // the message.
    if (result.exitCode !== null && result.exitCode <= 2) return result;
    throw new Error(`The dialog could not be shown: ${result.errors.trim()}`);
  }
}

function describeWindow({ title, parent }: ChooseRequest | MessageRequest): string[] {
  const args: string[] = [];
  if (title) args.push('--title', title);
  if (parent !== undefined) args.push('--attach', String(parent));
  return args;
}

/** It takes for markup what looks like it, and a backslash for the start of an escape. */
function formatText(text: string): string {
  // The & must go first, or it would escape the & of `&lt;` again. Line feeds are replaced later,
  // because the < of `<br>` has to stay markup.
  const escaped = text.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('\\', '\\\\');
  return `<qt>${escaped.replaceAll('\n', '<br>')}</qt>`;
}
