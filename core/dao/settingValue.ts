import type { SettingType, SettingValue } from '../../common/types/system/setting';

// How a setting's value becomes the text that the table keeps, and back. Other programs' rows are read as well, so no
// stored text may fail a read.

export function parseSettingValue(text: string, type: SettingType): SettingValue {
  switch (type) {
    case 'boolean':
      return text === 'true' || text === '1'; // Synchronised settings carry the digit.
    case 'number':
      return Number(text);
    case 'json':
      return parseJson(text, text);
    case 'array':
      return parseJson(text, []);
    case 'object':
      return parseJson(text, {});
    default:
      return text;
  }
}

export function stringifySettingValue(value: unknown, type: SettingType): string {
  switch (type) {
    case 'boolean':
      return String(Boolean(value) && value !== 'false');
    case 'number':
      return String(Number(value));
    case 'json':
    case 'array':
    case 'object': {
      const text: string | undefined = JSON.stringify(value);
      if (text === undefined) throw new Error(invalidValueMessage(type));
      return text;
    }
    default:
      return String(value);
  }
}

export function isValidSettingValue(value: unknown, type: SettingType): boolean {
  switch (type) {
    case 'boolean':
      return typeof value === 'boolean' || value === 'true' || value === 'false';
    case 'number':
      return !Number.isNaN(Number(value));
    case 'json':
    case 'array':
    case 'object':
      return hasJsonForm(value);
    default:
      return true;
  }
}

export function invalidValueMessage(type: SettingType): string {
  return `无效的${type}类型值`;
}

function parseJson(text: string, otherwise: SettingValue): SettingValue {
  try {
    return JSON.parse(text);
  } catch {
    return otherwise;
  }
}

/** A text has to be JSON already; anything else has to become some. */
function hasJsonForm(value: unknown): boolean {
  try {
    if (typeof value !== 'string') return JSON.stringify(value) !== undefined;
    JSON.parse(value);
    return true;
  } catch {
    return false;
  }
}
