/*
 * Shows a dialog in which a WebDAV backup target is entered or changed, and hands the result to
 * its caller for saving. The form works on a private copy of the target, so nothing reaches the
 * caller before the save button is pressed. Saving waits for the caller's answer: true closes the
 * dialog, while false leaves it open with the typed values, and the reason arrives through the
 * error prop.
 */
import Alert from '@mui/material/Alert';
import Dialog from '@mui/material/Dialog';
import DialogContent from '@mui/material/DialogContent';
import DialogTitle from '@mui/material/DialogTitle';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { shallow } from 'zustand/shallow';
import { trimTexts } from '../../../../common/trimTexts';
import type { CloudBackupInput, CloudBackupTarget } from '../../../../common/types/files/backup';
import { DialogButtons } from '../../../ui/DialogButtons';
import { useCloseOrAsk } from '../../../ui/notify/closeOrAsk';
import { ConfigField } from '../../shared/form/ConfigField';
import { SwitchRow } from '../../shared/SwitchRow';

/** A stored target, or the beginnings of a new one. */
export type EditedTarget = Pick<CloudBackupTarget, 'name' | 'baseUrl' | 'username' | 'rootPath' | 'auto'> &
  Partial<Pick<CloudBackupTarget, 'id' | 'hasPassword'>>;

/**
 * Has neither id nor hasPassword, which makes the dialog take its title for adding and send the
 * password even when it is empty.
 */
export const NEW_TARGET: EditedTarget = {
  name: '',
  baseUrl: '',
  username: '',
  rootPath: '/Zezar-backups/',
  auto: false,
};

interface BackupTargetDialogProps {
  readonly target: EditedTarget;
  readonly error?: string;
  /** Answers whether it was saved. */
  readonly onSave: (target: CloudBackupInput) => Promise<boolean>;
  readonly onClose: () => void;
}

export function BackupTargetDialog({ target, error, onSave, onClose }: BackupTargetDialogProps) {
  // Fixed on mounting, so a later change of the target prop does not touch the form. The password
  // begins empty, as the target only tells whether one exists.
  const [opened] = useState({ ...target, password: '' });
  const [draft, setDraft] = useState(opened);
  // Compares values field by field, which suffices as the draft is flat: text typed and then taken
  // back counts as untouched.
  const dismiss = useCloseOrAsk({ hasTyped: !shallow(draft, opened), close: onClose });
  const [saving, setSaving] = useState(false);

  const field = (name: 'name' | 'baseUrl' | 'username' | 'password' | 'rootPath') => ({
    value: draft[name],
    onChange: (text: string) => setDraft({ ...draft, [name]: text }),
  });
  const save = async () => {
    // The password is split off so that it bypasses trimTexts, since spaces in it may belong to
    // it.
    const { password, ...rest } = draft;
    const withoutPassword = trimTexts(rest);
    setSaving(true);
    // An empty password on a target that has one is left out of the input altogether, in line with
    // the field's label that empty keeps it. For a new target, password: '' is sent as it stands.
    if (await onSave(!password && target.hasPassword ? withoutPassword : { ...withoutPassword, password }))
      onClose();
    setSaving(false);
  };

  return (
    <Dialog open fullWidth maxWidth="xs" onClose={saving ? undefined : dismiss}>
      <DialogTitle>{target.id ? '编辑备份网盘' : '添加备份网盘'}</DialogTitle>
      <DialogContent>
        <Stack spacing="16px">
          <Typography variant="body2" color="textSecondary">
            备份独立保存，不会改动主网盘的同步内容。
          </Typography>
          <ConfigField autoFocus label="网盘名称" {...field('name')} />
          <ConfigField label="WebDAV 地址" {...field('baseUrl')} />
          <ConfigField label="用户名" {...field('username')} />
          <ConfigField
            masked
            label={target.hasPassword ? '应用密码（留空保留）' : '应用密码'}
            {...field('password')}
          />
          <ConfigField label="备份文件夹" {...field('rootPath')} />
        </Stack>
        <div>
          <SwitchRow
            primary="每天自动备份"
            checked={draft.auto}
            onChange={(auto) => setDraft({ ...draft, auto })}
          />
        </div>
        {error && <Alert severity="error">{error}</Alert>}
      </DialogContent>
      <DialogButtons onCancel={onClose} isBusy={saving} onClick={save}>
        {saving ? '保存中…' : '保存连接'}
      </DialogButtons>
    </Dialog>
  );
}
