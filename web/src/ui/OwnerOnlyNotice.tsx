import LockOutlinedIcon from '@mui/icons-material/LockOutlined';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { THEME_COLOURS } from './theme.ts';

const TILE = { display: 'grid', placeItems: 'center', width: 72, height: 72, borderRadius: '50%', mx: 'auto', mb: 2 };

/** Stands in place of a page's content for those who may not use it. */
export function OwnerOnlyNotice({ title, sub }: { title?: string; sub?: string }) {
  const t = useT();
  return (
    <Card sx={{ px: 2, py: 5, textAlign: 'center', overflowWrap: 'anywhere' }}>
      <Box sx={{ ...TILE, bgcolor: THEME_COLOURS.chipFill }}>
        <LockOutlinedIcon color="primary" sx={{ fontSize: 36 }} />
      </Box>
      <Typography sx={{ fontWeight: 700 }}>{title ?? t('help.ownerOnly.title')}</Typography>
      <Typography variant="body2" color="textSecondary" sx={{ maxWidth: 420, mx: 'auto', mt: 0.5 }}>
        {sub ?? t('help.ownerOnly.sub')}
      </Typography>
    </Card>
  );
}
