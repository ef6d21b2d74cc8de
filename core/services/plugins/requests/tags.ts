/*
 * Lists, creates and deletes tags for plugins through the tag service. Tags go by their names, so
 * the id answered by create is the name itself, and delete takes a name.
 */
import type { Caller, Scope } from './types';
import { required, requiredText, unwrapServiceResponse } from './values';

const NO_NAME = '标签名称不能为空';

const tagServiceOf = ({ services }: Caller) => required(services.tagService, 'TagService 服务不可用');

export const tags: Scope = {
  checkService: tagServiceOf,
  unknownAction: '未知的标签 RPC 动作',
  actions: {
    list: {
      permission: 'tags:read',
      run: async (_payload, caller) =>
        unwrapServiceResponse(await tagServiceOf(caller).getAllTags(), '获取标签列表失败'),
    },
    create: {
      permission: 'tags:write',
      run: async (payload, caller) => {
        const name = requiredText(payload.name, NO_NAME);
        // A tag comes into being by being used, so creating one means reporting a use of its name.
        await tagServiceOf(caller).updateTagsUsage([name]);
        return { id: name, name };
      },
    },
    update: {
      permission: 'tags:write',
      // Listed although it only throws, so that a plugin with the permission hears that updates
      // aren't supported, not that the action is unknown.
      run: () => {
        throw new Error('标签更新功能暂不支持');
      },
    },
    delete: {
      permission: 'tags:write',
      run: async ({ name }, caller) => {
        await tagServiceOf(caller).deleteTag(requiredText(name, NO_NAME));
        return { success: true };
      },
    },
  },
};
