import Box from '@mui/material/Box';
import { CODE_FONT } from '../../theme/codeFont';

/** A configuration as it is pasted into a client. It can be selected, for when copying fails. */
export function ConfigurationBlock({ children }: { readonly children: string }) {
  return (
    <Box
      component="pre"
      sx={{
        margin: 0,
        padding: '12px',
        borderRadius: '8px',
        fontFamily: CODE_FONT,
        fontSize: '12px',
        whiteSpace: 'pre-wrap',
        overflowWrap: 'anywhere',
        userSelect: 'text',
        backgroundColor: 'action.hover',
      }}
    >
      {children}
    </Box>
  );
}
