/*
 * Draws a card with a fixed list of plugin locations and two buttons. It keeps no state and looks
 * at no folder itself: both clicks go straight to the callbacks of the parent.
 */
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { Fragment } from 'react';
import { cardSurfaceSx } from '../../ui/styles/cards';

/**
 * Pairs of a term and its description. The term is also the React key, so no two rows may share
 * one.
 */
const ROWS = [
  ['开发环境插件', 'plugins/examples 和 plugins/local 目录（用于开发和测试）'],
  ['用户安装插件', '用户数据目录的插件文件夹（手动安装的插件）'],
  ['使用方法', '创建插件目录，编写 manifest.json 和入口文件，然后重新启动程序'],
] as const;

interface LocalGuideProps {
  /**
   * Handed to the button as it is, so it receives the click event and has to do without it.
   */
  readonly onRefresh: () => void;
  readonly onOpenDirectory: () => void;
}

/** Tells where the program looks for plugins on this computer. */
export function LocalGuide({ onRefresh, onOpenDirectory }: LocalGuideProps) {
  return (
    <Box sx={[cardSurfaceSx, { marginBottom: '16px', padding: '16px 20px' }]}>
      <Typography component="h2" sx={{ fontSize: '15px', fontWeight: 650 }}>
        本地开发模式
      </Typography>
      <Typography variant="body2" color="textSecondary">
        系统会自动扫描以下位置的插件：
      </Typography>
      <Box component="dl" sx={rowsSx}>
        {ROWS.map(([name, text]) => (
          <Fragment key={name}>
            <dt>{name}</dt>
            <dd>{text}</dd>
          </Fragment>
        ))}
      </Box>
      <Box sx={{ display: 'flex', gap: '8px' }}>
        <Button variant="contained" size="small" onClick={onRefresh}>
          刷新本地插件
        </Button>
        <Button variant="outlined" size="small" onClick={onOpenDirectory}>
          打开插件目录
        </Button>
      </Box>
    </Box>
  );
}

/**
 * The fragments add no element, so each `dt` and `dd` is a direct child of the grid and a pair
 * fills one row.
 */
const rowsSx = {
  display: 'grid',
  gridTemplateColumns: 'max-content 1fr',
  gap: '6px 16px',
  margin: '12px 0 16px',
  fontSize: '13px',
  '& dt': { fontWeight: 600 },
  '& dd': { margin: 0, color: 'text.secondary' },
} as const;
