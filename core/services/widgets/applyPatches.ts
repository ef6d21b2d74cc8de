interface Patch {
  readonly search: string;
  readonly replace: string;
}

const MAKE_UNIQUE = '请多包含几行使它唯一';

/** Each patch sees the code as the one before has left it, and must fit in one place. Throws with a text for the model. */
export function applyPatches(code: string, patches: readonly Patch[]): string {
  return patches.reduce(
    (text, patch, index) => applyPatch(text, patch, `第 ${index + 1} 处修改的 search`),
    code,
  );
}

function applyPatch(code: string, patch: Patch, label: string): string {
  const { search, replace } = patch;
  if (search.trim() === '') throw new Error(`${label} 为空`);
  const count = countOccurrences(code, search);
  if (count > 1) throw new Error(`${label} 在原代码中出现了 ${count} 次，${MAKE_UNIQUE}`);
  return count === 1 ? code.replace(search, () => replace) : replaceLines(code, patch, label);
}

/** Overlapping ones too. */
function countOccurrences(code: string, search: string): number {
  let count = 0;
  for (let at = code.indexOf(search); at !== -1; at = code.indexOf(search, at + 1)) count++;
  return count;
}

/** Models often get the indentation wrong. */
function replaceLines(code: string, { search, replace }: Patch, label: string): string {
  const lines = code.split('\n');
  const trimmed = lines.map((line) => line.trim());
  const wanted = search
    .trim()
    .split('\n')
    .map((line) => line.trim());
  const [start, another] = [...lines.keys()].filter((at) =>
    wanted.every((line, offset) => trimmed[at + offset] === line),
  );
  if (another !== undefined) throw new Error(`${label} 在原代码中出现了多次，${MAKE_UNIQUE}`);
  if (start === undefined) {
    const [firstLine = ''] = search.split('\n', 1);
    throw new Error(`${label} 在原代码中找不到（必须与原代码逐行一致）：${firstLine.slice(0, 80)}`);
  }
  return lines.toSpliced(start, wanted.length, replace).join('\n');
}
