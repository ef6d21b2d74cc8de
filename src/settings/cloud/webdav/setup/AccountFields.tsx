/*
 * Draws the wizard's form for choosing a service and entering the account. Texts and fields depend
 * on `kind`: the preset service shows how to get an application password, the custom one asks for
 * an address. What is typed goes at once through setDraft into the draft held above, so nothing is
 * lost when this step leaves the screen. The form only hints at a wrong address and stops nobody
 * by itself.
 */
import FormControlLabel from '@mui/material/FormControlLabel';
import IconButton from '@mui/material/IconButton';
import Radio from '@mui/material/Radio';
import RadioGroup from '@mui/material/RadioGroup';
import TextField from '@mui/material/TextField';
import Typography from '@mui/material/Typography';
import { type ChangeEvent, useState } from 'react';
import { EyeIcon, EyeOffIcon } from '../../../shared/form/eyeIcons';
import { HelpLink } from '../../../shared/HelpLink';
import { HELP_ADDRESSES } from '../../../shared/helpAddresses';
import { isInsecureUrl, isValidUrl, type WebDavDraft } from '../draft';

export type ServiceKind = 'nutstore' | 'custom';

/**
 * `kind` is passed beside the draft because the draft has no field for it; the owner has to keep
 * the two in step.
 */
interface AccountFieldsProps {
  readonly kind: ServiceKind;
  readonly onKindChange: (kind: ServiceKind) => void;
  readonly draft: WebDavDraft;
  readonly setDraft: (changes: Partial<WebDavDraft>) => void;
}

/**
 * Each entry is spread into a TextField as it stands, so its keys must be names of that
 * component's props.
 */
const FIELD_TEXTS = {
  nutstore: {
    username: { label: '坚果云账号（邮箱）', placeholder: 'name@example.com' },
    password: {
      label: '应用密码',
      placeholder: '坚果云生成的应用密码',
      helperText: '首次配置或更换账号时需要输入完整的坚果云应用密码',
    },
  },
  custom: {
    username: { label: '用户名' },
    password: { label: '密码', helperText: '首次配置或更换账号时需要输入完整的密码' },
  },
} as const;

/** The wizard's first step: which server, and as whom. */
export function AccountFields({ kind, onKindChange, draft, setDraft }: AccountFieldsProps) {
  const [isPasswordShown, showPassword] = useState(false);
  // Gives the props that the text fields share. The texts for each kind are spread after them and
  // would win if a key were in both.
  const field = (name: keyof WebDavDraft) =>
    ({
      size: 'small',
      autoComplete: 'off',
      spellCheck: false,
      value: draft[name],
      onChange: (event: ChangeEvent<HTMLInputElement>) => setDraft({ [name]: event.target.value }),
    }) as const;
  const address = draft.baseUrl.trim().toLowerCase();
  const isBegun = ['https://', 'http://'].some((start) => start.startsWith(address));
  const isWrong = !isBegun && !isValidUrl(address);
  // Only the display changes; the password in the draft is the same either way, and it is hidden
  // again whenever the form is opened anew.
  const eye = (
    <IconButton
      size="small"
      edge="end"
      aria-label={isPasswordShown ? '隐藏密码' : '显示密码'}
      onClick={() => showPassword(!isPasswordShown)}
    >
      {isPasswordShown ? <EyeOffIcon fontSize="small" /> : <EyeIcon fontSize="small" />}
    </IconButton>
  );
  // The radio group hands back a plain string, so anything but "nutstore" is narrowed to "custom".
  // The focus starts in the address field when there is one, otherwise in the user name. An
  // address with http is accepted, with a warning in place of the error.
  return (
    <>
      <RadioGroup
        row
        aria-label="同步服务"
        value={kind}
        onChange={(_event, chosen) => onKindChange(chosen === 'nutstore' ? chosen : 'custom')}
      >
        <FormControlLabel value="nutstore" control={<Radio size="small" />} label="坚果云" />
        <FormControlLabel value="custom" control={<Radio size="small" />} label="自建或其他 WebDAV" />
      </RadioGroup>
      {kind === 'nutstore' ? (
        <Typography variant="body2" color="textSecondary">
          登录<HelpLink href={HELP_ADDRESSES.presetProviderConsole}>坚果云网页版</HelpLink>
          ，进入「账户信息 → 安全选项 → 添加应用」生成一个应用密码。
        </Typography>
      ) : (
        <TextField
          {...field('baseUrl')}
          autoFocus
          label="WebDAV 地址"
          placeholder="https://example.com/dav"
          error={isWrong}
          helperText={
            isWrong
              ? '地址要以 https:// 或 http:// 开头'
              : isInsecureUrl(draft.baseUrl) && 'http 会明文传输密码，建议用 https'
          }
        />
      )}
      <TextField {...field('username')} {...FIELD_TEXTS[kind].username} autoFocus={kind === 'nutstore'} />
      <TextField
        {...field('password')}
        {...FIELD_TEXTS[kind].password}
        type={isPasswordShown ? 'text' : 'password'}
        slotProps={{ input: { endAdornment: eye } }}
      />
    </>
  );
}
