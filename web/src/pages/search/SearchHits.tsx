/*
 * Draws search hits in two forms: a prominent card for a single exact match, and a list section
 * for the hits of one kind. Icon, heading, target address and status tone come from the hitKinds
 * helpers, so a new kind is described there and not here.
 */
import type { SearchHit } from '@mirvo/domain/api/search.ts';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Card from '@mui/material/Card';
import SvgIcon from '@mui/material/SvgIcon';
import Typography from '@mui/material/Typography';
import { Link } from 'react-router';
import { hasMessage, useT } from '#platform/messages.ts';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconTile } from '#ui/IconTile.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { searchKindHeading, searchKindIcon, searchResultPath, searchStatusTone } from './hitKinds.ts';

export function ExactMatchCard({ hit }: { hit: SearchHit }) {
  const t = useT();
  // A hit may have no screen to open; the card then shows its text without a button.
  const screen = searchResultPath(hit);
  // The text block asks for 200px before it grows, so on a narrow card the button wraps below it,
  // where it takes the full width.
  return (
    <Card
      sx={{
        display: 'flex',
        flexWrap: 'wrap',
        alignItems: 'center',
        gap: 2,
        p: 2,
        mb: 2,
        border: 2,
        borderColor: 'secondary.main',
      }}
    >
      <IconTile icon={searchKindIcon(hit.type)} size={48} />
      <Box sx={{ flex: '1 1 200px', overflowWrap: 'anywhere' }}>
        <Typography variant="caption" color="textSecondary">
          {joinParts(t('searchPage.exactMatch'), searchKindHeading(hit.type))}
        </Typography>
        <Typography variant="h6" component="h2" sx={{ lineHeight: 1.3 }}>
          {hit.title}
        </Typography>
        <Hint>{hit.subtitle}</Hint>
      </Box>
      {screen && (
        <Button
          component={Link}
          to={screen}
          variant="contained"
          size="large"
          sx={{ width: { xs: '100%', sm: 'auto' }, minWidth: 120 }}
        >
          {t('common.open')}
        </Button>
      )}
    </Card>
  );
}

/**
 * The type is expected to be that of all the hits, as it sets one icon and heading for the group,
 * while the link is worked out hit by hit. The number in the heading counts the hits passed in,
 * not a larger total that the search may have found.
 */
export function HitGroup({ type, hits }: { type: string; hits: SearchHit[] }) {
  const t = useT();
  const icon = searchKindIcon(type);
  const heading = (
    <Box component="span" sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
      <SvgIcon component={icon} color="primary" fontSize="small" />
      {searchKindHeading(type)} ({hits.length})
    </Box>
  );
  // The exact-match chip marks single rows, so an exact hit still stands out within its group.
  return (
    <SectionCard flush title={heading}>
      {hits.map((hit) => (
        <ListRow
          key={hit.id}
          to={searchResultPath(hit)}
          leading={<IconTile icon={icon} />}
          title={
            <>
              {hit.title} {hit.match === 'EXACT' && <ToneChip tone="accent" label={t('searchPage.exact')} />}
            </>
          }
          sub={hit.subtitle}
          right={<SearchStatusChip status={hit.status} />}
        />
      ))}
    </SectionCard>
  );
}

/** Ordinary states (ACTIVE, SUPPLIER) have no text in the catalogue, and so no chip. */
function SearchStatusChip({ status }: { status: SearchHit['status'] }) {
  const t = useT();
  const key = `searchPage.status.${status}`;
  // The status is tested first because a null one would still produce a key, ending in "null". A
  // status without a text gives no chip, so adding its message to the catalogue is enough to make
  // one appear.
  return status && hasMessage(key) ? <ToneChip label={t(key)} tone={searchStatusTone(status)} /> : null;
}
