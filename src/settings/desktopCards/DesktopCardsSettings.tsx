/*
 * Builds the settings for cards on the desktop: the list of pinned ones with a button to remove
 * each, a switch for putting them back at the start, and the rows for their look. The three parts
 * keep their state apart. The list comes from usePinnedCards, while RestoreRow and
 * CardAppearanceRows each read and save their own settings.
 */
import Button from '@mui/material/Button';
import { useEffect, useState } from 'react';
import { requireData } from '../../api/requireData';
import { reportFailure } from '../../ui/notify/notify';
import { onFirstClick } from '../../utils/dom/onFirstClick';
import { SettingRow } from '../shared/SettingRow';
import { SettingsSectionLabel } from '../shared/SettingsSectionLabel';
import { SwitchRow } from '../shared/SwitchRow';
import { CardAppearanceRows } from './CardAppearanceRows';
import { type PinnedCard, usePinnedCards } from './usePinnedCards';

export function DesktopCardsSettings() {
  const { cards, remove } = usePinnedCards();
  return (
    <>
      <SettingsSectionLabel first>桌面上的卡片</SettingsSectionLabel>
      {cards.length === 0 && (
        <SettingRow primary="还没有固定的卡片" secondary="在首页卡片或组件的「…」菜单里选「固定到桌面」" />
      )}
      {cards.map((card) => (
        <SettingRow
          key={card.key}
          primary={card.name}
          secondary={describeCard(card)}
          action={
            <Button size="small" onClick={onFirstClick(() => remove(card.key))}>
              移除
            </Button>
          }
        />
      ))}
      <RestoreRow />
      <CardAppearanceRows />
    </>
  );
}

/**
 * The key alone tells the kind: 'home:quick-note' on top gives 首页卡片 · 置顶, and a key without that
 * prefix gives 组件.
 */
function describeCard({ key, top }: PinnedCard): string {
  return `${key.startsWith('home:') ? '首页卡片' : '组件'}${top ? ' · 置顶' : ''}`;
}

function RestoreRow() {
  // Shown as on until the core answers, and left so if the reading fails.
  const [isOn, setOn] = useState(true);
  useEffect(() => {
    appBridge.widgets.getDesktopRestore().then(
      (answer) => answer.success && setOn(Boolean(answer.data)),
      (error) => console.warn('读取桌面卡片设置失败:', error),
    );
  }, []);
  const save = async (wanted: boolean) => {
    setOn(wanted);
    try {
      // The switch has already moved; now it takes the value that the core answered, which has the
      // last word over the wanted one.
      setOn(requireData(await appBridge.widgets.setDesktopRestore(wanted), ''));
    } catch (error) {
      // A switch has two states, so the opposite of the wanted one is where it stood before.
      setOn(!wanted);
      reportFailure(error, '保存设置');
    }
  };
  return (
    <SwitchRow
      primary="启动时放回桌面"
      secondary="打开 Zezar 时把卡片放回原来的位置"
      checked={isOn}
      onChange={save}
    />
  );
}
