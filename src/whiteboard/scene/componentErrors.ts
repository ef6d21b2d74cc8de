import { useStore } from '../../store/useStore';
import { notifyError, notifyInfo } from '../../ui/notify/notify';
import type { DrawingApi } from './componentScene';

/** In its one notice with this name, the component sends whoever embeds a web page to the people who make it. */
const SENT_AWAY = 'GitHub';

const NO_PAGES = {
  chinese: '画布里不能显示网页，点图形右上角的链接图标可以在浏览器中打开',
  english: "A board can't show web pages. The link icon at the shape's corner opens this one in the browser.",
};

/** The component tells of them in a dialog over the whole window, which has no button and no key that closes it. */
export function tellErrors(api: DrawingApi): void {
  api.onChange((_elements, { errorMessage, toast }) => {
    if (toast?.message.includes(SENT_AWAY)) {
      api.setToast(null);
      notifyInfo(useStore.getState().language === 'zh-CN' ? NO_PAGES.chinese : NO_PAGES.english);
    }
    if (typeof errorMessage !== 'string') return;
    api.updateScene({ appState: { errorMessage: null } });
    notifyError(errorMessage);
  });
}
