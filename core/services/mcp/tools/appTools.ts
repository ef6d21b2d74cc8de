/*
 * Declares the MCP tools for clipping web pages and reading widgets, and turns their loosely typed
 * arguments into calls on the clip and widget services. Both services are optional in McpServices,
 * so each run first makes sure that its own is there and throws a readable message otherwise. The
 * widget tools build on each other: a client takes an instance id and a collection name from the
 * list and hands them to the query.
 */
import { numberOf, textOf } from '../../../utils/givenValues';
import { isEnabledSetting } from '../../../utils/isEnabledSetting';
import { flag, list, number, text } from '../../aichat/tools/definitions/parameters';
import { describeInstances } from '../../aichat/tools/handlers/widgets';
import type { McpServices, McpTool } from '../types';

// These need services of the running program, so the stand-alone server does not list them.

const RECORDS = { usually: 100, atMost: 500 } as const;

export const CLIP_TOOLS: readonly McpTool[] = [
  {
    name: 'clip_url',
    description:
      '把一个网页剪藏为 Zezar 笔记：抓取正文转为 Markdown、下载图片到本地、按链接去重。bookmark 为 true 时只保存标题、摘要和封面。',
    properties: {
      url: text('网页链接（http/https）'),
      bookmark: flag('只保存为书签，默认 false'),
      tags: list({ type: 'string' }, '额外的标签；剪藏设置里的默认标签会自动加上'),
    },
    required: ['url'],
    run: clipUrl,
  },
];

export const WIDGET_TOOLS: readonly McpTool[] = [
  {
    name: 'list_widgets',
    asks: true,
    description: '列出 Zezar 中的组件（看板、闪卡、打卡、记账等小应用）、每个组件的实例及实例的数据集合。',
    run: listWidgets,
  },
  {
    name: 'query_widget_data',
    asks: true,
    description: '读取某个组件实例某个集合中的数据记录（只读）。',
    properties: {
      instance_id: text('list_widgets 返回的实例 id'),
      collection: text('集合名'),
      limit: number('最多返回条数，默认 100'),
    },
    required: ['instance_id', 'collection'],
    run: queryWidgetData,
  },
];

/**
 * Only the url must be given. Without bookmark an article is meant, and without tags an empty list
 * goes along.
 */
function clipUrl(args: { url: string; bookmark?: boolean; tags?: string[] }, { clipService }: McpServices) {
  if (!clipService) throw new Error('剪藏只在 Zezar 应用运行时可用（HTTP MCP）');
  return clipService.clipUrl(args.url, {
    kind: isEnabledSetting(args.bookmark) ? 'bookmark' : 'article',
    target: { tags: args.tags ?? [] },
    source: 'mcp',
  });
}

async function listWidgets(_args: object, services: McpServices) {
  const widgets = requireWidgets(services);
  return (await widgets.listWidgets()).map(({ id, name, manifest }) => ({
    id,
    name,
    description: manifest.description,
    instances: describeInstances(widgets, id),
  }));
}

async function queryWidgetData(
  { instance_id, collection, limit }: { instance_id?: unknown; collection?: unknown; limit?: unknown },
  services: McpServices,
) {
  const widgets = requireWidgets(services);
  const { instance, widget } = await widgets.getInstance(textOf(instance_id));
  const records = widgets.dao.listRecords(instance.id, textOf(collection));
  // A limit that is absent, zero or negative gives the usual 100 records, and a larger one stops
  // at 500: 30 gives 30, 600 gives 500, -1 gives 100. The count above is taken before the cut, so
  // a client can tell that there is more.
  const wanted = numberOf(limit) ?? 0;
  return {
    widget: widget.name,
    instance: instance.name,
    collection,
    count: records.length,
    records: records.slice(0, wanted > 0 ? Math.min(wanted, RECORDS.atMost) : RECORDS.usually),
  };
}

/**
 * Narrows the optional service for both widget tools, which must call it before they touch any
 * widget.
 */
function requireWidgets({ widgetService }: McpServices) {
  if (!widgetService) throw new Error('组件只在 Zezar 应用运行时可用（HTTP MCP）');
  return widgetService;
}
