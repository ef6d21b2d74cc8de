import { isStoredFilePath } from '../../common/markdown/storedFiles';

const SCHEME = /^[a-z][a-z\d+.-]*:/i;
const ALLOWED = /^(?:https?:|mailto:|app:|file:|data:image\/)/i;

/** What links and images of a text may lead to, and the addresses that they get. */
export interface LinkTargets {
  /** Text with another target is shown as it was written. */
  readonly isValid: (target: string) => boolean;
  readonly toLinkAddress: (target: string) => string;
  readonly toImageAddress: (target: string) => string;
}

/** The relative links of a document outside the notes lead to its neighbours. */
export function createLinkTargets(baseFileUrl = ''): LinkTargets {
  const isNeighbour = (target: string) =>
    /^file:\/\//i.test(baseFileUrl) && target !== '' && !SCHEME.test(target) && !/^(?:#|\/\/)/.test(target);

  return {
    isValid: (target) => {
      const trimmed = target.trim();
      return isNeighbour(trimmed) || isStoredFilePath(trimmed) || ALLOWED.test(trimmed);
    },
    toLinkAddress: (target) => {
      if (isNeighbour(target) && URL.canParse(target, baseFileUrl)) return new URL(target, baseFileUrl).href;
      return isStoredFilePath(target) ? toStoredFileAddress(target) : target;
    },
    toImageAddress: (target) => (/^[a-z]+:/i.test(target) ? target : toStoredFileAddress(target)),
  };
}

function toStoredFileAddress(path: string): string {
  return `app://${path.replace(/^\/+/, '')}`;
}
