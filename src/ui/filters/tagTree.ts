import type { TagUsage } from '../../../common/types/notes/tag';

export interface TagTreeEntry extends TagUsage {
  readonly depth: 0 | 1;
  /** A root that is no tag itself, only the beginning of others. */
  readonly isVirtual: boolean;
}

/** Tags with those that begin with them below: "work", "work/a". They keep their order otherwise. */
export function buildTagTree(tags: readonly TagUsage[]): readonly TagTreeEntry[] {
  const families = new Map<string, { root?: TagUsage; readonly children: TagUsage[] }>();
  for (const tag of tags) {
    const rootName = rootOf(tag.name);
    const family = families.get(rootName) ?? { children: [] };
    families.set(rootName, family);
    if (rootName === tag.name) family.root = tag;
    else family.children.push(tag);
  }
  return [...families].flatMap(([name, { root, children }]) => [
    {
      name,
      usage_count: root?.usage_count ?? children.reduce((sum, child) => sum + child.usage_count, 0),
      depth: 0 as const,
      isVirtual: !root,
    },
    ...children.map(({ name, usage_count }) => ({ name, usage_count, depth: 1 as const, isVirtual: false })),
  ]);
}

/** The part after the first "/" of a tag below another, with the slash. */
export function tagLabel({ name, depth, isVirtual }: TagTreeEntry): string {
  if (depth === 1) return name.slice(rootOf(name).length);
  return isVirtual ? `${name}/` : name;
}

function rootOf(name: string): string {
  const slash = name.indexOf('/');
  return slash > 0 ? name.slice(0, slash) : name;
}
