import { createWriteStream, existsSync } from 'node:fs';
import { createRequire } from 'node:module';
import path from 'node:path';
import { streamZip, type ZipEntry } from '../../exports/writeZip';
import { listFiles } from './listFiles';
import { PACKAGE } from './packageLayout';

/** A library that can't be bundled, with those of its files and folders that are needed to run it. */
interface Library {
  readonly name: string;
  readonly parts: readonly string[];
  readonly needs?: readonly Library[];
}

interface PackedFile {
  readonly file: string;
  readonly name: string;
  readonly size: number;
}

const LIBRARIES: readonly Library[] = [
  {
    name: 'better-sqlite3',
    parts: ['lib', 'build/Release/better_sqlite3.node'],
    needs: [
      {
        name: 'bindings',
        parts: ['bindings.js'],
        needs: [{ name: 'file-uri-to-path', parts: ['index.js'] }],
      },
    ],
  },
  {
    name: '@huggingface/transformers',
    parts: ['dist/transformers.node.cjs'],
    needs: [
      {
        name: 'onnxruntime-node',
        parts: ['dist', `bin/napi-v6/${process.platform}/${process.arch}`],
        needs: [{ name: 'onnxruntime-common', parts: ['dist/cjs'] }],
      },
    ],
  },
];

/** The inference runtime asks for its image library at once, and texts never need it. */
const IMAGE_PLACEHOLDER: ZipEntry = {
  name: `${PACKAGE.libraries}/sharp/index.js`,
  content: "module.exports = () => {\n  throw new Error('Image processing is not available');\n};\n",
};

/** Packs the built server with this computer's own libraries: their native files fit no other system. */
export async function packOwnPackage(
  builtFolder: string,
  archive: string,
  signal: AbortSignal,
): Promise<void> {
  const entries = [...(await ownFiles(builtFolder)), IMAGE_PLACEHOLDER];
  // It is unpacked in a moment, on the same disk.
  await streamZip(entries, () => createWriteStream(archive, { signal }), { compress: false });
}

/** How many bytes the package will take. */
export async function measureOwnPackage(builtFolder: string): Promise<number> {
  return (await ownFiles(builtFolder)).reduce((sum, { size }) => sum + size, 0);
}

async function ownFiles(builtFolder: string): Promise<PackedFile[]> {
  return [...(await entriesOf(builtFolder, '.', '.')), ...(await libraryEntries(LIBRARIES, builtFolder))];
}

async function libraryEntries(libraries: readonly Library[], user: string): Promise<PackedFile[]> {
  const entries: PackedFile[] = [];
  for (const { name, parts, needs = [] } of libraries) {
    const folder = findLibrary(name, user);
    // Some systems have no build of the runtime. The server then runs without memory, as the program does.
    const present = ['package.json', 'LICENSE', ...parts].filter((part) =>
      existsSync(path.join(folder, part)),
    );
    for (const part of present)
      entries.push(...(await entriesOf(folder, part, `${PACKAGE.libraries}/${name}`)));
    entries.push(...(await libraryEntries(needs, folder)));
  }
  return entries;
}

/** Where Node.js would find it for the code in the folder `user`. */
function findLibrary(name: string, user: string): string {
  const places = createRequire(path.join(user, 'index.js')).resolve.paths(name) ?? [];
  const folder = places.map((place) => path.join(place, name)).find((candidate) => existsSync(candidate));
  if (!folder) throw new Error(`缺少依赖库: ${name}`);
  return folder;
}

async function entriesOf(folder: string, part: string, placeInArchive: string): Promise<PackedFile[]> {
  const files = await listFiles(path.join(folder, part));
  return files
    .filter(({ file }) => !/\.(map|d\.ts)$/.test(file))
    .map(({ file, size }) => ({
      file,
      size,
      name: path.posix.join(placeInArchive, ...path.relative(folder, file).split(path.sep)),
    }));
}
