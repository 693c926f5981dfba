/*
 * The tab where pairs are counted, by camera, by a scan field or by typing a whole grid. Camera
 * and field both put barcodes into the scan queue of this audit, and the big number, the last scan
 * and the recent ones are all drawn from that queue. The typed grid is saved on its own and
 * reports its new total back to the queue. After each correction the cursor returns to the scan
 * field, so that a handheld scanner can go on.
 */
import type { StockAuditDetail } from '@mirvo/domain/api/stockAudits.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import GridOnIcon from '@mui/icons-material/GridOn';
import PhotoCameraOutlinedIcon from '@mui/icons-material/PhotoCameraOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useRef, useState } from 'react';
import { useT } from '#platform/messages.ts';
import { ScanField } from '#topics/footwear/ScanField.tsx';
import { Hint } from '#ui/Hint.tsx';
import { LabelledProgressBar } from '#ui/LabelledProgressBar.tsx';
import { useIsNarrowScreen } from '#ui/screen.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { TABULAR } from '#ui/theme.ts';
import { QueueNotice } from '../queue/QueueNotice.tsx';
import { useScanQueue } from '../queue/useScanQueue.ts';
import { AuditCameraScanner } from './AuditCameraScanner.tsx';
import { AuditGridEntry } from './AuditGridEntry.tsx';
import { LastScan, RecentScans } from './scanCards.tsx';

export function AuditCountTab({ detail: { audit, progress } }: { detail: StockAuditDetail }) {
  const t = useT();
  const queue = useScanQueue(audit.id);
  const narrow = useIsNarrowScreen();
  const codeField = useRef<HTMLInputElement>(null);
  const [camera, setCamera] = useState(false);
  const [typing, setTyping] = useState(false);
  // The server's total reaches the screen by two ways, the queue and the audit detail, and the
  // higher one is taken so that a late answer does not turn the number back. Scans not yet sent
  // come on top: heard 40, countedPairs 38 and pending 3 show 43.
  const counted = Math.max(queue.heard, audit.countedPairs) + queue.pending;
  // Undefined while the queue is empty, which hides the card of the last scan.
  const last = queue.items.at(-1);
  const scan = (barcode: string) => queue.add({ barcode });
  // Narrow screens are left out, so the field is not focused there after each step. preventScroll
  // keeps the page where it is when the field is out of view.
  const goOnCounting = () => !narrow && codeField.current?.focus({ preventScroll: true });

  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: { xs: 'minmax(0, 1fr)', md: 'minmax(0, 7fr) minmax(0, 5fr)' },
        columnGap: 2,
        alignItems: 'start',
      }}
    >
      <SectionCard>
        <Stack spacing={2}>
          <Box sx={{ textAlign: 'center' }}>
            <Typography
              component="output"
              aria-label={t('stockops.audit.counted')}
              sx={{ ...TABULAR, display: 'block', fontSize: 44, fontWeight: 800, lineHeight: 1.1 }}
            >
              {formatCount(counted)}
            </Typography>
            <Hint spaced>{t('stockops.audit.countedOf', { expected: formatCount(audit.expectedPairs) })}</Hint>
            <LabelledProgressBar
              aria-label={t('stockops.audit.tabProgress')}
              value={counted}
              total={audit.expectedPairs}
            />
          </Box>
          {camera ? (
            <AuditCameraScanner onCode={scan} onClose={() => setCamera(false)} />
          ) : (
            <Button
              variant="contained"
              startIcon={<PhotoCameraOutlinedIcon />}
              onClick={() => setCamera(true)}
              sx={{ minHeight: 64, fontSize: 18 }}
            >
              {t('stockops.audit.scanCamera')}
            </Button>
          )}
          <ScanField autoFocus inputRef={codeField} label={t('stockops.audit.scanBox')} onCode={scan} />
          <Button
            variant="outlined"
            startIcon={<GridOnIcon />}
            onClick={() => {
              // From there the dialog takes the cursor, and gives it back.
              goOnCounting();
              // Must come after the focus call: the scan field has to hold the cursor before the
              // dialog opens, or the cursor would return to this button on closing.
              setTyping(true);
            }}
          >
            {t('stockops.audit.typeGrid')}
          </Button>
          {/* Below the controls, which would otherwise jump at every scan. */}
          {!narrow && <QueueNotice queue={queue} />}
        </Stack>
      </SectionCard>
      <div>
        {last && (
          <LastScan
            scan={last}
            articles={progress.byArticle}
            onChange={(outcome, boxFine) => {
              // Not waited for, so the cursor is back in the scan field at once and the next box
              // can be scanned while the change is under way.
              void queue.change(last.id, outcome, boxFine);
              goOnCounting();
            }}
          />
        )}
        <RecentScans
          scans={queue.items.slice(-8).toReversed()}
          articles={progress.byArticle}
          onUndo={(id) => {
            // Any of the eight newest scans can be undone, not just the last; the list shows the
            // newest first.
            queue.remove(id);
            goOnCounting();
          }}
        />
        {narrow && <QueueNotice queue={queue} />}
      </div>
      {typing && <AuditGridEntry audit={audit} onCounted={queue.hear} onClose={() => setTyping(false)} />}
    </Box>
  );
}
