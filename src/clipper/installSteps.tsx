/*
 * Holds the four steps of the install guide, each a GuideStep with a fixed number. Requests to the
 * core go through askClipper, which shows failures itself, so the steps only announce successes.
 * The first step counts as done once a browser's page was opened, and the last once a client is
 * paired; the two between give no sign of being done.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Link from '@mui/material/Link';
import type { ClipperStatus } from '../../common/types/plugins/ingress';
import { ActionButton } from '../settings/shared/ActionButton';
import { isMac } from '../store/main/isMac';
import { notifyError, notifySuccess } from '../ui/notify/notify';
import { askClipper, type ClipperBridge } from './askClipper';
import { buttonRowSx, GuideStep } from './GuideStep';
import type { Browsers } from './useBrowsers';

/**
 * The file manager and the way to enter a path differ on a Mac, so the texts of the folder step
 * are built from these two.
 */
const FILE_MANAGER = isMac ? '访达' : '文件夹';
const PASTE_PATH = isMac ? '按 ⌘⇧G 粘贴路径' : '在地址栏粘贴路径';

export function OpenPageStep({ detected, opened, open }: Browsers) {
  const address = (opened ?? detected[0])?.url ?? 'chrome://extensions';
  // Both outcomes are handled in one `then`, so a refused clipboard shows a message and leaves no
  // unhandled rejection.
  const copyAddress = () =>
    navigator.clipboard.writeText(address).then(
      () => notifySuccess(`已复制 ${address}，粘贴到浏览器地址栏打开`),
      () => notifyError('复制失败'),
    );
  return (
    <GuideStep index={1} done={opened !== undefined} title="在浏览器里打开扩展管理页">
      <Box sx={buttonRowSx}>
        {detected.map((browser) => (
          <ActionButton
            key={browser.id}
            variant={browser.id === opened?.id ? 'contained' : 'outlined'}
            onClick={() => open(browser)}
          >
            在 {browser.name} 中打开
          </ActionButton>
        ))}
      </Box>
      <span>
        {detected.length > 0
          ? `没反应的话，在浏览器地址栏输入 ${address} 回车。`
          : '在浏览器地址栏输入 chrome://extensions（Edge 是 edge://extensions）回车。'}
        <Link
          component="button"
          underline="hover"
          onClick={copyAddress}
          sx={{ font: 'inherit', verticalAlign: 'baseline' }}
        >
          复制地址
        </Link>
      </span>
    </GuideStep>
  );
}

export function DeveloperModeStep() {
  return (
    <GuideStep index={2} title="打开「开发者模式」">
      <span>Chrome 在扩展页右上角，Edge 在左侧栏底部。打开后页面上会多出「加载已解压的扩展程序」按钮。</span>
    </GuideStep>
  );
}

export function FolderStep({
  clipper,
  folder,
}: {
  readonly clipper: ClipperBridge;
  readonly folder: string;
}) {
  // Says nothing on success, while a failure is shown by askClipper.
  const show = () => askClipper(clipper.openExtensionFolder(), '打开文件夹失败');
  const copyPath = async () => {
    // The core does the copying here, not the page's clipboard. The message depends on a truthy
    // answer: null, which askClipper gives after a failure, shows no success.
    if (await askClipper(clipper.copyExtensionPath(), '复制失败')) notifySuccess('路径已复制');
  };
  return (
    <GuideStep index={3} title="拖入扩展文件夹">
      <span>
        {`点「在${FILE_MANAGER}中显示」，把 zezar-clipper 文件夹拖到扩展页即可；或点「加载已解压的扩展程序」，${PASTE_PATH}选择。`}
      </span>
      <Box sx={buttonRowSx}>
        <ActionButton onClick={show}>在{FILE_MANAGER}中显示</ActionButton>
        <Button size="small" onClick={copyPath}>
          复制路径
        </Button>
      </Box>
      <Box sx={{ fontSize: '11px', overflowWrap: 'anywhere', userSelect: 'text' }}>{folder}</Box>
    </GuideStep>
  );
}

export function PairStep({
  status,
  onPairClick,
}: {
  readonly status: ClipperStatus;
  readonly onPairClick?: () => void;
}) {
  // One paired client is enough, whichever browser it belongs to. The check is made on each draw,
  // so the step goes back to pairing when the last client is removed.
  if (status.clients.length > 0) {
    return (
      <GuideStep index={4} done title="已连接 Zezar">
        <span>在网页上点工具栏的 Zezar 图标或右键即可剪藏。</span>
      </GuideStep>
    );
  }
  // The button needs a running receiver as well as a handler: without the handler it is left out,
  // without the receiver it is disabled.
  return (
    <GuideStep index={4} title="和 Zezar 配对">
      <span>点浏览器工具栏的 Zezar 图标（在拼图图标里可以固定出来），输入配对码。</span>
      {onPairClick && (
        <ActionButton disabled={!status.running} onClick={onPairClick}>
          生成配对码
        </ActionButton>
      )}
    </GuideStep>
  );
}
