/*
 * Lets the assistant look at widgets, create instances of them and fill these with records. Each
 * tool is wrapped by withWidgets, so the functions below it can count on a service. Widgets come
 * from the service, and their instances, collections and samples from its DAO. Failures of a
 * single lookup or write are caught and answered with their message.
 */
import { errorMessage } from '../../../../../common/errorMessage';
import type { ToolArguments } from '../../../../../common/types/ai/conversation';
import { textOf, wholeNumber } from '../../../../utils/givenValues';
import type { WidgetService } from '../../../widgets/WidgetService';
import type { Tool, Tools } from '../types';

const MAX_CODE_CHARS = 60_000;

type WidgetTool = (args: ToolArguments, widgets: WidgetService) => Promise<object>;

export const widgetTools: Tools = {
  list_widgets: withWidgets(listWidgets),
  get_widget: withWidgets(getWidget),
  create_widget: withWidgets(leaveToPage),
  update_widget: withWidgets(leaveToPage),
  create_widget_instance: withWidgets(createInstance),
  add_widget_records: withWidgets(addRecords),
};

/**
 * The service is looked up at each call and not when the table is built, so the same tools work
 * with and without one.
 */
function withWidgets(tool: WidgetTool): Tool {
  return (args, { widgetService }) =>
    widgetService ? tool(args, widgetService) : { error: '组件服务不可用' };
}

async function listWidgets(_args: ToolArguments, service: WidgetService) {
  const widgets = (await service.listWidgets()).map(({ id, name, manifest, pinned }) => ({
    id,
    name,
    description: manifest.description,
    pinned,
    instances: describeInstances(service, id),
  }));
  return { count: widgets.length, widgets };
}

async function getWidget(args: ToolArguments, service: WidgetService) {
  if (!args.id) return { error: '请提供组件 id' };
  try {
    const { id, name, manifest, code } = await service.getWidget(textOf(args.id), { withCode: true });
    // Without a sample size there are 5 samples for each collection, and a wish for 50 gives 20.
    // The code is left out only for an explicit false, so a missing include_code still brings it.
    return {
      id,
      name,
      manifest,
      instances: describeInstances(
        service,
        id,
        wholeNumber(args.sample_size, { fallback: 5, min: 0, max: 20 }),
      ),
      code: args.include_code === false ? undefined : code.slice(0, MAX_CODE_CHARS),
    };
  } catch (error) {
    return { error: errorMessage(error) };
  }
}

/** Without a sample size no record is read. */
export function describeInstances(
  { dao }: Pick<WidgetService, 'dao'>,
  widgetId: string,
  sampleSize?: number,
) {
  // The count is the collection's own and not that of the samples: 30 records stay 30 where 5 are
  // shown.
  return dao.listInstances(widgetId).map(({ id, name }) => ({
    id,
    name,
    collections: dao.listCollections(id).map(({ collection, count }) => ({
      collection,
      count,
      samples: sampleSize === undefined ? undefined : dao.listRecords(id, collection).slice(0, sampleSize),
    })),
  }));
}

/** Only a page can try a widget's code, so the page that confirms the card saves it. */
async function leaveToPage() {
  return { error: '组件需要在 Zezar 界面中生成与预览，请在确认卡片上点击确认' };
}

async function createInstance(args: ToolArguments, service: WidgetService) {
  try {
    // The answer has to carry the new id, since add_widget_records asks for it as instance_id.
    const { id, name } = await service.createInstance(textOf(args.widget_id), textOf(args.name));
    return { success: true, instance_id: id, name };
  } catch (error) {
    return { success: false, error: errorMessage(error) };
  }
}

async function addRecords({ instance_id, collection, records }: ToolArguments, service: WidgetService) {
  try {
    // Anything but an array counts as no records. The service is asked all the same, so an unknown
    // instance is still refused.
    const list = Array.isArray(records) ? records : [];
    return {
      success: true,
      inserted: await service.addRecordsFromAI(textOf(instance_id), textOf(collection), list),
    };
  } catch (error) {
    return { success: false, error: errorMessage(error) };
  }
}
