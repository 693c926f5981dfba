import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { type ReactNode, useId } from 'react';

interface Props {
  title?: ReactNode;
  actions?: ReactNode;
  dense?: boolean;
  /** Lets a table or list rows run to the card's edges. */
  flush?: boolean;
  children?: ReactNode;
}

export function SectionCard({ title, actions, dense, flush, children }: Props) {
  const titleId = useId();
  const padding = dense ? 1.5 : 2;
  const hasHead = Boolean(title || actions);
  return (
    <Card component="section" aria-labelledby={title ? titleId : undefined} sx={{ mb: 2, minWidth: 0 }}>
      {hasHead && (
        <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1, p: padding, pb: 1.5 }}>
          {title && (
            <Typography id={titleId} component="h2" sx={{ fontWeight: 700, flexGrow: 1 }}>
              {title}
            </Typography>
          )}
          {actions && <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 1 }}>{actions}</Box>}
        </Box>
      )}
      <Box sx={flush ? undefined : { p: padding, pt: hasHead ? 0 : padding }}>{children}</Box>
    </Card>
  );
}
