/*
 * Offers one kind of import as a card to click. A kind the staff member may not create records for
 * stays visible but is dimmed, disabled and explained, so it is clear that the choice exists.
 */
import { IMPORT_KIND_MODULES, type ImportKindKey } from '@mirvo/domain/imports.ts';
import Inventory2Icon from '@mui/icons-material/Inventory2';
import LocalShippingIcon from '@mui/icons-material/LocalShipping';
import PeopleAltIcon from '@mui/icons-material/PeopleAlt';
import Box from '@mui/material/Box';
import Card from '@mui/material/Card';
import CardActionArea from '@mui/material/CardActionArea';
import Typography from '@mui/material/Typography';
import { useT } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';

/**
 * Keyed by import kind, so a new kind needs an icon here as well.
 */
const ICONS = { articles: Inventory2Icon, customers: PeopleAltIcon, suppliers: LocalShippingIcon };

export function ImportKindCard({ kind, onChoose }: { kind: ImportKindKey; onChoose: () => void }) {
  const t = useT();
  // Checked per kind, on top of the page's own check for editing settings. Someone let into the
  // page may still lack `create` on the module behind one kind. The hover border depends on this
  // too: it needs an enabled button inside the card.
  const allowed = useCurrentStaffRights().can(IMPORT_KIND_MODULES[kind], 'create');
  return (
    <Card
      sx={{ opacity: allowed ? 1 : 0.6, '&:has(:enabled):hover, &:focus-within': { borderColor: 'secondary.main' } }}
    >
      <CardActionArea
        disabled={!allowed}
        onClick={onChoose}
        sx={{ display: 'flex', alignItems: 'flex-start', justifyContent: 'flex-start', gap: 2, height: '100%', p: 2 }}
      >
        <IconTile icon={ICONS[kind]} size={48} />
        <Box sx={{ minWidth: 0, overflowWrap: 'anywhere' }}>
          <Typography sx={{ fontWeight: 700 }}>{t(`imports.kinds.${kind}`)}</Typography>
          <Hint>{t(`imports.kindSub.${kind}`)}</Hint>
          {!allowed && (
            <Typography variant="caption" sx={{ color: THEME_COLOURS.alert }}>
              {t('imports.noKindAccess')}
            </Typography>
          )}
        </Box>
      </CardActionArea>
    </Card>
  );
}
