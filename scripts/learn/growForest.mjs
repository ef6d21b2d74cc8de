/** @typedef {number[][]} Tree Its nodes: a value, or the number of a sign, its limit, and the nodes for less and for more. */
/** @typedef {{ rows: Uint32Array, slope: number, bend: number, gain: number, sign: number, step: number }} Leaf */

const [TREES, LEAVES, FEWEST_ROWS] = [300, 16, 40];
/** How much of what is still wrong each tree mends, and how many rows it takes to be sure. */
const [RATE, CALM] = [0.08, 10];
const MOST_STEPS = 32;

/**
 * Small trees, each of which mends what those before it judge wrongly. Their sum speaks for a row when it is above nought.
 *
 * @param {readonly (readonly number[])[]} rows
 * @param {readonly boolean[]} wanted
 * @returns {Tree[]}
 */
export function growForest(rows, wanted) {
  const limits = (rows[0] ?? []).map((_, sign) => findLimits(rows.map((row) => row[sign] ?? 0)));
  const steps = limits.map((found, sign) =>
    Uint8Array.from(rows, (row) => countBelow(found, row[sign] ?? 0)),
  );
  const sums = new Float64Array(rows.length);
  const [slopes, bends] = [new Float64Array(rows.length), new Float64Array(rows.length)];
  return Array.from({ length: TREES }, () => {
    wanted.forEach((isWanted, row) => {
      const chance = 1 / (1 + Math.exp(-at(sums, row)));
      slopes[row] = Number(isWanted) - chance;
      bends[row] = chance * (1 - chance);
    });
    return growTree();
  });

  /** @returns {Tree} */
  function growTree() {
    /** @type {Tree} */
    const tree = [[]];
    const open = [{ node: 0, leaf: judge(Uint32Array.from(rows.keys())) }];
    while (open.length < LEAVES) {
      open.sort((one, other) => other.leaf.gain - one.leaf.gain);
      const [best] = open;
      if (!best || best.leaf.gain <= 0) break;
      open.shift();
      const { sign, step } = best.leaf;
      const isLess = (/** @type {number} */ row) => at(steps[sign], row) <= step;
      const [less, more] = [best.leaf.rows.filter(isLess), best.leaf.rows.filter((row) => !isLess(row))];
      tree[best.node] = [sign, at(limits[sign], step), tree.length, tree.length + 1];
      open.push({ node: tree.length, leaf: judge(less) }, { node: tree.length + 1, leaf: judge(more) });
      tree.push([], []);
    }
    for (const { node, leaf } of open) {
      const value = (RATE * leaf.slope) / (leaf.bend + CALM);
      for (const row of leaf.rows) sums[row] = at(sums, row) + value;
      tree[node] = [round(value)];
    }
    return tree;
  }

  /**
   * Where it is best parted.
   *
   * @param {Uint32Array} within
   * @returns {Leaf}
   */
  function judge(within) {
    const [slope, bend] = [slopes, bends].map((list) => within.reduce((sum, row) => sum + at(list, row), 0));
    const leaf = { rows: within, slope: slope ?? 0, bend: bend ?? 0, gain: 0, sign: 0, step: 0 };
    limits.forEach((found, sign) => {
      const [slopeOf, bendOf, count] = [0, 1, 2].map(() => new Float64Array(found.length + 1));
      for (const row of within) {
        const step = at(steps[sign], row);
        add(slopeOf, step, at(slopes, row));
        add(bendOf, step, at(bends, row));
        add(count, step, 1);
      }
      let [slopeBelow, bendBelow, below] = [0, 0, 0];
      for (let step = 0; step < found.length; step++) {
        slopeBelow += at(slopeOf, step);
        bendBelow += at(bendOf, step);
        below += at(count, step);
        if (Math.min(below, within.length - below) < FEWEST_ROWS) continue;
        const gain =
          worth(slopeBelow, bendBelow) +
          worth(leaf.slope - slopeBelow, leaf.bend - bendBelow) -
          worth(leaf.slope, leaf.bend);
        if (gain > leaf.gain) Object.assign(leaf, { gain, sign, step });
      }
    });
    return leaf;
  }
}

/** @param {number} slope @param {number} bend */
function worth(slope, bend) {
  return slope ** 2 / (bend + CALM);
}

/** @param {number[]} values */
function findLimits(values) {
  const sorted = values.toSorted((one, other) => one - other);
  const all = [...new Set(sorted)];
  if (all.length <= MOST_STEPS) return all.slice(0, -1);
  const some = Array.from({ length: MOST_STEPS - 1 }, (_, step) =>
    at(sorted, Math.floor((sorted.length * (step + 1)) / MOST_STEPS)),
  );
  return [...new Set(some.map(round))].filter((limit) => limit < at(sorted, sorted.length - 1));
}

/** @param {readonly number[]} limits @param {number} value */
function countBelow(limits, value) {
  const step = limits.findIndex((limit) => value <= limit);
  return step < 0 ? limits.length : step;
}

/** @param {number} value */
function round(value) {
  return Math.round(value * 10_000) / 10_000;
}

/** @param {ArrayLike<number> | undefined} list @param {number} place */
function at(list, place) {
  return list?.[place] ?? 0;
}

/** @param {Float64Array | undefined} list @param {number} place @param {number} value */
function add(list, place, value) {
  if (list) list[place] = at(list, place) + value;
}
