/*
 * Loads the package list once per mount and then lets the user browse it by licence or search it.
 * The outer component owns loading and failure; the inner one is mounted only when the packages
 * are there, so its hooks can rely on a complete list. An empty query shows foldable licence
 * groups, any other query a flat list of matches. A row chosen in either view opens the same
 * dialog.
 */
import Box from '@mui/material/Box';
import CircularProgress from '@mui/material/CircularProgress';
import Typography from '@mui/material/Typography';
import { useEffect, useMemo, useState } from 'react';
import { errorMessage } from '../../../../common/errorMessage';
import { SearchField } from '../../../ui/SearchField';
import { Caption } from '../../shared/texts';
import { LicenseDialog } from './LicenseDialog';
import { groupByLicense, type LicensedPackage, searchPackages } from './licenseList';
import { GroupHeader, PackageRows } from './licenseRows';
import { loadLicensePackages } from './loadLicensePackages';

/** The packages that come with the program, by their licences. */
export function OpenSourceLicenses() {
  // Undefined means still loading; an empty list is truthy and counts as loaded.
  const [packages, setPackages] = useState<readonly LicensedPackage[]>();
  const [failure, setFailure] = useState<string>();
  useEffect(() => {
    // The fallback text keeps the failure non-empty. An empty message would fail the check below
    // and leave the spinner turning forever.
    loadLicensePackages().then(setPackages, (error) => setFailure(errorMessage(error) || '加载失败'));
  }, []);

  if (failure) return <Typography variant="body2" color="error">{`许可清单加载失败：${failure}`}</Typography>;
  return packages ? <LicenseList packages={packages} /> : <CircularProgress size={20} aria-label="加载中" />;
}

function LicenseList({ packages }: { readonly packages: readonly LicensedPackage[] }) {
  const [query, setQuery] = useState('');
  // Licence names rather than group positions. The state lives above both views, so the groups
  // that were open are open again once the query is cleared.
  const [unfolded, setUnfolded] = useState<readonly string[]>([]);
  const [chosen, setChosen] = useState<LicensedPackage>();
  const groups = useMemo(() => groupByLicense(packages), [packages]);
  // Undefined selects the grouped view. A search without matches is still an object, so it shows
  // an empty list with its caption instead of falling back to the groups.
  const found = useMemo(() => searchPackages(packages, query), [packages, query]);
  // Builds a new array either way, since React would skip the render if the same array were
  // changed in place.
  const toggle = (license: string) =>
    setUnfolded(
      unfolded.includes(license) ? unfolded.filter((one) => one !== license) : [...unfolded, license],
    );

  return (
    <Box sx={{ width: '100%', maxWidth: '540px', textAlign: 'left' }}>
      <SearchField label={`搜索 ${packages.length} 个开源组件`} value={query} onChange={setQuery} />
      <Box sx={{ marginTop: '8px' }}>
        {found ? (
          <>
            <PackageRows packages={found.shown} onChoose={setChosen} />
            <Caption role="status" component="div" sx={{ padding: '8px' }}>
              {found.caption}
            </Caption>
          </>
        ) : (
          groups.map((group) => {
            // The rows of a folded group are not rendered at all, which keeps a long list cheap
            // until it is opened.
            const isOpen = unfolded.includes(group.license);
            return (
              <div key={group.license}>
                <GroupHeader group={group} isOpen={isOpen} onToggle={() => toggle(group.license)} />
                {isOpen && (
                  <Box sx={{ paddingLeft: '26px' }}>
                    <PackageRows packages={group.packages} onChoose={setChosen} />
                  </Box>
                )}
              </div>
            );
          })
        )}
      </Box>
      {chosen && <LicenseDialog shown={chosen} onClose={() => setChosen(undefined)} />}
    </Box>
  );
}
