/*
 * Draws two cards, one for correcting the latest scan and one for undoing recent ones. Both name a
 * scan through the same label, which looks up its article in the list passed in. Neither card
 * holds state: a press only calls `onChange` or `onUndo`, and the picture changes when new scans
 * arrive as props.
 */
import type { ArticleProgress } from '@mirvo/domain/api/stockAudits.ts';
import { AUDIT_SCAN_OUTCOMES, type AuditScanOutcome } from '@mirvo/domain/stockops.ts';
import UndoIcon from '@mui/icons-material/Undo';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useT, type MessageKey } from '#platform/messages.ts';
import { describePair } from '#topics/footwear/describePair.ts';
import { CheckField } from '#ui/CheckField.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { ListRow } from '#ui/ListRow.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ItemHead, Toned } from '../../kit/cards.tsx';
import type { AuditScan } from '../queue/storedScans.ts';

interface LabelProps {
  scan: AuditScan;
  articles: readonly ArticleProgress[];
}

function ScanLabel({ scan, articles }: LabelProps) {
  const t = useT();
  if (scan.status === 'UNKNOWN') return <Toned>{t('stockops.audit.unknownCode', { code: scan.barcode })}</Toned>;
  // Until colour and size are both known there is no pair to describe. An empty barcode gives way
  // to the hint as well, because `||` is used and not `??`.
  if (!scan.colour || !scan.size) return scan.barcode || scan.hint;
  // The number from the article list wins; the scan's own serves when its article is not in that
  // list.
  const articleNo = articles.find((article) => article.articleId === scan.articleId)?.articleNo ?? scan.articleNo;
  return describePair({ ...scan, articleNo });
}

/**
 * With two columns the first button takes a whole row, and with three it takes a single cell like
 * the rest.
 */
const OUTCOME_GRID = {
  display: 'grid',
  gridTemplateColumns: { xs: '1fr 1fr', sm: '1fr 1fr 1fr', md: '1fr 1fr' },
  gap: 1,
  my: 1,
  '& > :first-of-type': { gridColumn: { xs: 'span 2', sm: 'auto', md: 'span 2' } },
};

export function LastScan({
  scan,
  articles,
  onChange,
}: LabelProps & { onChange: (outcome: AuditScanOutcome, boxFine?: boolean) => unknown }) {
  const t = useT();
  // A `counted` of 0 still gives a tally, since only null and undefined are ruled out. A missing
  // `expected` reads as 0, and a missing `inScope` is not reported as out of scope.
  const { status, counted, expected, inScope } = scan;
  const boxDamaged = scan.outcome === 'BOX_DAMAGED';
  // Its line stays while the server is asked, or the buttons below it would move under the hand.
  const tally =
    status === 'COUNTED' && counted != null
      ? joinParts(
          t('stockops.audit.sizeTally', { counted, expected: expected ?? 0 }),
          inScope === false && t('stockops.audit.outOfScope'),
        )
      : '\u00a0';
  // Pressing the outcome that is already chosen hands on the present `boxFine`, while any other
  // outcome hands on false. The help text follows the tick too: BOX_DAMAGED with a fine box is
  // explained under `BOX_FINE`.
  return (
    <SectionCard title={t('stockops.audit.lastScan')}>
      <ItemHead title={<ScanLabel scan={scan} articles={articles} />} sub={tally} />
      {status !== 'UNKNOWN' && (
        <>
          <Typography variant="caption" component="p" color="textSecondary" sx={{ mt: 1 }}>
            {t('stockops.audit.pairIs')}
          </Typography>
          <Box sx={OUTCOME_GRID}>
            {AUDIT_SCAN_OUTCOMES.map((outcome) => (
              <Button
                key={outcome}
                aria-pressed={outcome === scan.outcome}
                variant={outcome === scan.outcome ? 'contained' : 'outlined'}
                color={outcome === 'OK' || outcome === 'DISPLAY_PIECE' ? 'primary' : 'error'}
                onClick={() => onChange(outcome, outcome === scan.outcome && scan.boxFine)}
              >
                {t(`stockops.audit.outcome.${outcome}`)}
              </Button>
            ))}
          </Box>
          {boxDamaged && (
            <CheckField
              label={t('stockops.audit.boxFine')}
              value={scan.boxFine}
              onChange={(fine) => onChange('BOX_DAMAGED', fine)}
            />
          )}
          <Hint>{t(`stockops.audit.outcomeHelp.${boxDamaged && scan.boxFine ? 'BOX_FINE' : scan.outcome}`)}</Hint>
        </>
      )}
    </SectionCard>
  );
}

/**
 * The order of the checks matters, because a scan has an outcome from the start: an unsent OK scan
 * must read as waiting, and an unknown code must not read as plus one.
 */
function captionOf({ sent, status, outcome }: AuditScan): MessageKey {
  if (!sent) return 'stockops.audit.waiting';
  if (status === 'UNKNOWN') return 'stockops.audit.notKnown';
  return outcome === 'OK' ? 'stockops.audit.plusOne' : `stockops.audit.outcome.${outcome}`;
}

/**
 * Rows appear in the order of `scans`, so the caller decides which comes first.
 */
export function RecentScans({
  scans,
  articles,
  onUndo,
}: Pick<LabelProps, 'articles'> & { scans: AuditScan[]; onUndo: (id: string) => unknown }) {
  const t = useT();
  return (
    <SectionCard title={t('stockops.audit.recent')} flush={scans.length > 0}>
      {scans.length === 0 && <Hint spaced>{t('stockops.audit.noScans')}</Hint>}
      {scans.map((scan) => (
        <ListRow
          key={scan.id}
          title={<ScanLabel scan={scan} articles={articles} />}
          sub={t(captionOf(scan))}
          right={<IconAction label={t('stockops.audit.undo')} icon={UndoIcon} onClick={() => onUndo(scan.id)} />}
        />
      ))}
    </SectionCard>
  );
}
