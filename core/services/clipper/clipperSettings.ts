import type { ClipSettings, ClipSettingsPatch } from '../../../common/types/plugins/clip';
import type { TypedSetting } from '../../../common/types/system/setting';
import type { SettingDAO } from '../../dao/SettingDAO';

/** Where the preferences of the clipper are stored. */
export const CLIPPER_SETTING_KEYS = {
  defaultTags: 'clipper_default_tags',
  aiSummary: 'clipper_ai_summary',
  aiTags: 'clipper_ai_tags',
  createTodo: 'clipper_create_todo',
} as const satisfies Record<keyof ClipSettings, string>;

const DEFAULT_TAG = '剪藏';
const DEFAULT_SWITCHES = { aiSummary: false, aiTags: true, createTodo: false } as const;
const MOST_TAGS = 10;

export function readClipperSettings(settings: SettingDAO): ClipSettings {
  const readSwitch = (name: keyof typeof DEFAULT_SWITCHES) => {
    const stored = settings.get(CLIPPER_SETTING_KEYS[name]);
    return stored ? stored.value === true || stored.value === 'true' : DEFAULT_SWITCHES[name];
  };
  return {
    defaultTags: readDefaultTags(settings),
    aiSummary: readSwitch('aiSummary'),
    aiTags: readSwitch('aiTags'),
    createTodo: readSwitch('createTodo'),
  };
}

/** An empty text is a choice: no tags. Only without any choice do the defaults apply. */
function readDefaultTags(settings: SettingDAO): readonly string[] {
  const stored = settings.get(CLIPPER_SETTING_KEYS.defaultTags);
  if (stored) return parseTagList(stored.value);
  // Earlier editions put clips into a category.
  const category = settings.get('clipper_default_category')?.value;
  const isChosen = category && category !== 'default' && category !== DEFAULT_TAG;
  return parseTagList(isChosen ? `${DEFAULT_TAG},${category}` : DEFAULT_TAG);
}

/** Preferences that the patch doesn't name stay as they are. */
export function saveClipperSettings(settings: SettingDAO, patch: ClipSettingsPatch): ClipSettings {
  const changes: Record<string, TypedSetting> = {};
  const { defaultTags } = patch;
  if (defaultTags !== undefined) {
    changes[CLIPPER_SETTING_KEYS.defaultTags] = {
      value: parseTagList(defaultTags).join(','),
      type: 'string',
      description: '剪藏：defaultTags',
    };
  }
  for (const name of ['aiSummary', 'aiTags', 'createTodo'] as const) {
    if (patch[name] === undefined) continue;
    changes[CLIPPER_SETTING_KEYS[name]] = {
      value: Boolean(patch[name]),
      type: 'boolean',
      description: `剪藏：${name}`,
    };
  }
  settings.setMultiple(changes);
  return readClipperSettings(settings);
}

/** Tags as a list or as typed, parted by commas. */
export function parseTagList(tags: unknown): readonly string[] {
  const list = Array.isArray(tags) ? tags : String(tags ?? '').split(/[,，]/);
  return list
    .map((tag) => String(tag).trim())
    .filter((tag) => tag !== '')
    .slice(0, MOST_TAGS);
}
