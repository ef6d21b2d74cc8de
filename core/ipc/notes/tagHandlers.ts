/*
 * Connects the tag channels to the tag service. Most pass straight through; popular tags and batch
 * deletion have handlers of their own, which also look the service up at each request. Nothing is
 * wrapped here, so an error thrown on the way rejects the request.
 */
import type { ServiceTable } from '../../services/serviceTable';
import type { TagService } from '../../services/tags/TagService';
import { getShell } from '../../shell';
import { validateArray } from '../../utils/ipcValidator';
import { requireService } from '../failures';
import { createPassthroughEntries, type PassthroughTable, registerIpcHandlers } from '../helpers';

const TAG_PASSTHROUGH: PassthroughTable<TagService> = {
  'tag:get-all': 'getAllTags',
  'tag:search': 'searchTags',
  'tag:get-suggestions': 'getTagSuggestions',
  'tag:get-stats': 'getTagStats',
  'tag:delete': 'deleteTag',
  'tag:cleanup': 'cleanupUnusedTags',
  'tag:recalculate-usage': 'recalculateTagUsage',
  'tags:getPopular': 'getPopularTags',
};

export function registerTagHandlers(services: ServiceTable): void {
  const { channels } = getShell();
  const tags = () => requireService(services.tagService);

  registerIpcHandlers(createPassthroughEntries(() => services.tagService, TAG_PASSTHROUGH));
  // "tags:getPopular" leaves out the unused ones.
  channels.handle('tag:get-popular', (_sender, limit) =>
    tags().getAllTags({ limit, orderBy: 'usage_count', order: 'DESC' }),
  );
  channels.handle('tag:batch-delete', async (_sender, names) => {
    // A text would be gone through letter by letter.
    validateArray(names, '标签列表', { maxLength: Number.POSITIVE_INFINITY });
    // Holds one answer per name, in the order of the names, refused ones included.
    const answers = [];
    // Deletes one after another. A failure that is answered lets the loop go on, but a thrown
    // error ends it, and the tags deleted by then stay deleted.
    for (const name of names) answers.push(await tags().deleteTag(name));
    return { success: true, data: answers };
  });
}
