import { open, realpath, stat } from 'node:fs/promises';
import path from 'node:path';

/** What some system runs, or takes orders from, when it is asked to open it. */
const EXTENSIONS: ReadonlySet<string> = new Set(
  // Linux, and scripts that several systems run
  (
    'desktop kdelnk theme appimage run sh bash zsh csh ksh fish jar jnlp py pyw pyz pl rb ' +
    // Windows
    'exe com scr pif bat cmd ps1 ps1xml psc1 vb vbs vbe js jse ws wsf wsc wsh sct hta msi msp mst msc cpl reg inf ' +
    'lnk url chm hlp scf job gadget application appref-ms appinstaller msix appx settingcontent-ms ' +
    'appcontent-ms library-ms search-ms searchconnector-ms themepack deskthemepack diagcab rdp xll ' +
    // macOS
    'app command terminal tool workflow action pkg mpkg prefpane mobileconfig ' +
    'webloc fileloc inetloc'
  ).split(' '),
);
const HEAD_BYTES = 64 * 1024;
/** Of Linux, macOS and of shortcuts that Wine follows. */
const MAGICS = '7f454c46 cafebabe feedface feedfacf cefaedfe cffaedfe 4c00000001140200'.split(' ');

/**
 * Whether opening a file or folder can run it, judged by what it is and not by what somebody calls it. The right to
 * execute says nothing: on some disks every file has it.
 */
export async function isProgram(target: string): Promise<boolean> {
  const file = await realpath(target).catch(() => target);
  // Some systems go by the name of a link, others by that of its file.
  if (hasProgramName(target) || hasProgramName(file)) return true;
  const status = await stat(file).catch(() => undefined);
  // macOS can be told to start a folder whatever its name.
  if (status?.isDirectory()) return stat(path.join(file, 'Contents', 'MacOS')).then(Boolean, () => false);
  return status?.isFile() === true && startsLikeProgram(await readHead(file));
}

/** Windows drops dots and blanks at the end, and takes what follows a colon for a part of the file. */
function hasProgramName(file: string): boolean {
  return path
    .basename(path.resolve(file))
    .split(':')
    .some((name) =>
      EXTENSIONS.has(
        path
          .extname(name.replace(/[. ]+$/, ''))
          .slice(1)
          .toLowerCase(),
      ),
    );
}

/** Linux looks into files whose name tells it nothing, and macOS runs them in a terminal. */
function startsLikeProgram(head: Buffer): boolean {
  const hex = head.toString('hex', 0, 8);
  if (MAGICS.some((magic) => hex.startsWith(magic))) return true;
  const text = head.toString('latin1');
  if (text.startsWith('#!') || (text.startsWith('MZ') && text.includes('\0'))) return true;
  // Comments may stand before the first line that counts, also more of them than were read.
  const [firstLine] = text.split(/[\r\n]+/).filter((line) => !/^(\xef\xbb\xbf)?\s*(#|$)/.test(line));
  if (firstLine === undefined) return head.length === HEAD_BYTES;
  return /^(\xef\xbb\xbf)?\s*\[(KDE )?Desktop (Entry|Action)/.test(firstLine);
}

/** Nothing of a file that can't be read: nobody else can open it either. */
async function readHead(file: string): Promise<Buffer> {
  const handle = await open(file).catch(() => undefined);
  try {
    const read = await handle?.read(Buffer.alloc(HEAD_BYTES), 0, HEAD_BYTES, 0);
    return read?.buffer.subarray(0, read.bytesRead) ?? Buffer.alloc(0);
  } finally {
    await handle?.close();
  }
}
