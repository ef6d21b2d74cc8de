/*
 * Shows a foldable card with the steps that bring the extension into a browser and pair it. The
 * status decides the badge, the text of the closed card and the last step, while useBrowsers
 * supplies the browsers for the first. Whether the card is open lives in React state and is copied
 * to localStorage on each toggle, so the user's choice outlasts the page.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ButtonBase from '@mui/material/ButtonBase';
import Chip from '@mui/material/Chip';
import { useState } from 'react';
import type { ClipperStatus } from '../../common/types/plugins/ingress';
import { CheckIcon } from '../icons/actionIcons';
import { ChevronDownIcon } from '../icons/controlIcons';
import { SettingsCard } from '../settings/shared/SettingsCard';
import { Caption, CardTitle } from '../settings/shared/texts';
import type { ClipperBridge } from './askClipper';
import { buttonRowSx } from './GuideStep';
import { DeveloperModeStep, FolderStep, OpenPageStep, PairStep } from './installSteps';
import { useBrowsers } from './useBrowsers';

/**
 * Holds '1' for open and '0' for closed. Without an entry the user hasn't decided yet.
 */
const OPEN_KEY = 'zezar.clipper.installGuideOpen';

/** The extension's pages in the browsers' stores. It isn't published in any yet. */
const EXTENSION_STORE_URLS: Readonly<Partial<Record<'edge' | 'chrome', string>>> = {};

interface ExtensionInstallGuideProps {
  readonly clipper: ClipperBridge;
  readonly status: ClipperStatus;
  /**
   * Without it the pairing step shows its text but no button.
   */
  readonly onPairClick?: () => void;
}

/** How the extension gets into a browser. Until the user decides, it starts open only while none is paired. */
export function ExtensionInstallGuide({ clipper, status, onPairClick }: ExtensionInstallGuideProps) {
  const isConnected = status.clients.length > 0;
  // Called here and not in the first step, so that the opened browser stays remembered while the
  // card is folded.
  const browsers = useBrowsers(clipper);
  // Read only on the first draw: a stored '1' opens the card even with a paired browser, and
  // pairing one later doesn't fold it.
  const [isOpen, setOpen] = useState(
    () => (localStorage.getItem(OPEN_KEY) ?? (isConnected ? '0' : '1')) === '1',
  );
  // `isOpen` is still the old value in both lines: an open card is set to closed and stored as
  // '0'.
  const toggle = () => {
    setOpen(!isOpen);
    localStorage.setItem(OPEN_KEY, isOpen ? '0' : '1');
  };
  return (
    <SettingsCard
      data-setting-label="安装浏览器扩展"
      sx={{ display: 'flex', flexDirection: 'column', gap: isOpen ? '16px' : '4px' }}
    >
      <Header isOpen={isOpen} isConnected={isConnected} onClick={toggle} />
      {isOpen ? (
        <>
          <StoreButtons />
          <OpenPageStep {...browsers} />
          <DeveloperModeStep />
          <FolderStep clipper={clipper} folder={status.extensionDir} />
          <PairStep status={status} onPairClick={onPairClick} />
        </>
      ) : (
        <Caption>
          {isConnected
            ? '已连接。要在其他浏览器安装，展开查看步骤。'
            : '支持 Chrome、Edge 等浏览器，展开查看安装步骤。'}
        </Caption>
      )}
    </SettingsCard>
  );
}

interface HeaderProps {
  readonly isOpen: boolean;
  readonly isConnected: boolean;
  readonly onClick: () => void;
}

/**
 * The whole header is one button, so its parts are drawn as spans, which are valid inside a
 * button.
 */
function Header({ isOpen, isConnected, onClick }: HeaderProps) {
  return (
    <ButtonBase
      disableRipple
      aria-expanded={isOpen}
      onClick={onClick}
      sx={{ gap: '8px', width: '100%', font: 'inherit' }}
    >
      <CardTitle component="span">安装浏览器扩展</CardTitle>
      {isConnected ? (
        <Chip
          component="span"
          size="small"
          variant="outlined"
          color="success"
          icon={<CheckIcon />}
          label="已连接"
        />
      ) : (
        <Chip component="span" size="small" label="约 1 分钟" />
      )}
      <Caption sx={{ marginLeft: 'auto' }}>{isOpen ? '收起' : '展开指引'}</Caption>
      <ChevronDownIcon
        sx={{ fontSize: '16px', color: 'text.secondary', rotate: isOpen ? '180deg' : 'none' }}
      />
    </ButtonBase>
  );
}

/**
 * With no store address the row has no children, and buttonRowSx then hides it, so it leaves no
 * gap in the card.
 */
function StoreButtons() {
  return (
    <Box sx={buttonRowSx}>
      {Object.entries(EXTENSION_STORE_URLS).map(([browser, url]) => (
        <Button key={browser} size="small" variant="contained" href={url} target="_blank" rel="noreferrer">
          {browser === 'edge' ? '一键安装（Edge 商店）' : '一键安装（Chrome 商店）'}
        </Button>
      ))}
    </Box>
  );
}
