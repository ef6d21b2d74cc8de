/*
 * Keeps a property list in the user's LaunchAgents folder. The presence of that file is the whole
 * state: enabling writes it anew, disabling removes it, and the question only checks whether it
 * can be reached.
 */
import { access, mkdir, rm, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { escapeTextBetweenTags } from '../../../../../common/escapeTextBetweenTags';
import type { SystemFolders } from '../SystemFolders';

const LABEL = 'com.zezar.app';

/** An agent that the system starts once the user has logged in. */
export class MacLoginItem {
  constructor(private readonly folders: SystemFolders) {}

  async isEnabled(): Promise<boolean> {
    // Whatever makes the access fail counts as not enabled; the content is not looked at.
    return access(this.file).then(
      () => true,
      () => false,
    );
  }

  async enable(command: readonly string[]): Promise<void> {
    // Each part gets an element of its own, so a path with spaces stays one argument without
    // quotes.
    const parts = command.map((part) => `    <string>${escapeTextBetweenTags(part)}</string>`);
    await mkdir(path.dirname(this.file), { recursive: true });
    await writeFile(
      this.file,
      `<?xml version="1.0" encoding="UTF-8"?>
<!DOCTYPE plist PUBLIC "-//Apple//DTD PLIST 1.0//EN" "http://www.apple.com/DTDs/PropertyList-1.0.dtd">
<plist version="1.0">
<dict>
  <key>Label</key>
  <string>${LABEL}</string>
  <key>ProgramArguments</key>
  <array>
${parts.join('\n')}
  </array>
  <key>RunAtLoad</key>
  <true/>
</dict>
</plist>
`,
    );
  }

  async disable(): Promise<void> {
    // With `force`, a missing file is no error.
    await rm(this.file, { force: true });
  }

  private get file(): string {
    return path.join(this.folders.getPath('home'), 'Library', 'LaunchAgents', `${LABEL}.plist`);
  }
}
