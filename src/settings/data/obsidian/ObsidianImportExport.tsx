/*
 * Lays out two cards, one that imports notes from a vault and one that exports them, each with
 * controls for its options. A card reads its options through useVaultOptions and passes the
 * controls on only once they have arrived; each change goes back through the same hook. The run
 * does not carry these options: its request has fixed arguments, and the options reach the core
 * through the update calls alone.
 */
import Box from '@mui/material/Box';
import Checkbox from '@mui/material/Checkbox';
import FormControlLabel from '@mui/material/FormControlLabel';
import TextField from '@mui/material/TextField';
import { useVaultOptions } from './useVaultOptions';
import { VaultCard } from './VaultCard';
import {
  exportToObsidianApi,
  getExporterConfigApi,
  getImporterConfigApi,
  importObsidianVaultApi,
  updateExporterConfigApi,
  updateImporterConfigApi,
} from './vaultRequests';

/**
 * The literal types matter: Flags infers its keys from these pairs, and the compiler then checks
 * that the options hold a boolean under each.
 */
const IMPORT_FLAGS = [
  ['convertWikiLinks', '转换 WikiLinks 为标准 Markdown 链接'],
  ['preserveFrontMatter', '保留 Front-matter 元数据'],
] as const;

const EXPORT_FLAGS = [
  ['useFrontMatter', '使用 Front-matter 元数据'],
  ['useWikiLinks', '使用 WikiLinks 格式'],
  ['useCategories', '按分类创建文件夹'],
  ['exportImages', '导出图片附件'],
  ['exportWhiteboards', '导出画布笔记（导出为 .excalidraw 文件）'],
] as const;

/** Notes from a vault and into one. The core asks for the folder. */
export function ObsidianImportExport() {
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: 'repeat(auto-fit, minmax(min(300px, 100%), 1fr))',
        alignItems: 'start',
        gap: '12px',
        padding: '12px 0 20px',
        borderBottom: 1,
        borderColor: 'divider',
      }}
    >
      <ImportCard />
      <ExportCard />
    </Box>
  );
}

function ImportCard() {
  // The hook reads again whenever its read function changes, so it gets the imported function
  // itself. An inline arrow would be new at each render, and as each answer sets state, the
  // reading would never end.
  const { options, change } = useVaultOptions(getImporterConfigApi, updateImporterConfigApi);
  return (
    <VaultCard
      direction="import"
      request={() => importObsidianVaultApi({ importAttachments: true, createCategories: true })}
    >
      {options && <Flags flags={IMPORT_FLAGS} options={options} onChange={change} />}
    </VaultCard>
  );
}

function ExportCard() {
  const { options, change } = useVaultOptions(getExporterConfigApi, updateExporterConfigApi);
  return (
    <VaultCard direction="export" request={() => exportToObsidianApi({ filters: {} })}>
      {options && (
        <>
          <Flags flags={EXPORT_FLAGS} options={options} onChange={change} />
          <TextField
            fullWidth
            size="small"
            label="附件文件夹名称"
            value={options.attachmentFolder}
            onChange={({ target }) => change('attachmentFolder', target.value)}
            sx={{ marginTop: '12px' }}
          />
        </>
      )}
    </VaultCard>
  );
}

/**
 * NoInfer leaves flags as the one source of Key. Otherwise the options would take part in the
 * inference too, and those of the exporter also hold attachmentFolder, which is text and not a
 * boolean.
 */
interface FlagsProps<Key extends string> {
  readonly flags: readonly (readonly [key: Key, label: string])[];
  readonly options: Readonly<Record<NoInfer<Key>, boolean>>;
  readonly onChange: (key: NoInfer<Key>, isOn: boolean) => void;
}

function Flags<Key extends string>({ flags, options, onChange }: FlagsProps<Key>) {
  return flags.map(([key, label]) => (
    <FormControlLabel
      key={key}
      label={label}
      control={
        <Checkbox size="small" checked={options[key]} onChange={(_event, isOn) => onChange(key, isOn)} />
      }
    />
  ));
}
