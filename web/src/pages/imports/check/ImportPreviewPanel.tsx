/*
 * Shows what checking the uploaded file has found: counts, totals, notices, faulty rows, skipped
 * rows and a sample of the data. It is drawn wholly from the job, with no state and no requests in
 * the panel itself. Sections with nothing to tell are left out. The long lists are cut to a fixed
 * length here, while the counts at the top are the job's own figures and do not shrink with them.
 */
import type { ImportJob } from '@mirvo/domain/api/imports.ts';
import { shownSize } from '@mirvo/domain/footwear.ts';
import { formatCount } from '@mirvo/domain/money.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Typography from '@mui/material/Typography';
import { tOr, useT } from '#platform/messages.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { DataTable } from '#ui/DataTable.tsx';
import { joinParts } from '#ui/format.ts';
import { SectionCard } from '#ui/SectionCard.tsx';
import { StatCard } from '#ui/StatCard.tsx';
import { StatGrid } from '#ui/StatGrid.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { importFieldLabel } from '../mapping.ts';
import { PairsOfNoSize } from '../PairsOfNoSize.tsx';
import { FirstRows } from './FirstRows.tsx';
import { ImportTotalsChips } from './ImportTotalsChips.tsx';

/**
 * Caps the problem table. With 250 errors, 200 are listed and a note says that there are more; the
 * same note appears for a shorter list if the job itself is marked errorsTruncated.
 */
const MOST_ERRORS = 200;
/**
 * Caps the skipped lines. The skippedRows card above still gives the job's count.
 */
const MOST_SKIPPED = 50;

export function ImportPreviewPanel({ job }: { job: ImportJob }) {
  const t = useT();
  const { totalRows, validRows, errorRows, skippedRows } = job;
  // The list is cut before it is mapped, so texts are built for no more lines than are shown. The
  // OTHER text is the fallback for a skip code that has no label.
  const skipped = job.skipped.slice(0, MOST_SKIPPED).map(({ row, code }) =>
    t('imports.preview.skipLine', {
      row,
      reason: translateCodeOrUnknown('imports.skip', code, 'imports.skip.OTHER'),
    }),
  );
  // The two names are mapped as const, which keeps them literal, so job[key] and the message key
  // are both type-checked. PairsOfNoSize and ImportTotalsChips decide for themselves whether to
  // draw anything, whereas the conditions for the other sections stand here.
  return (
    <>
      <StatGrid>
        <StatCard label={t('imports.preview.total')} value={formatCount(totalRows)} />
        <StatCard label={t('imports.preview.valid')} value={formatCount(validRows)} tone="success" />
        <StatCard
          label={t('imports.preview.errors')}
          value={formatCount(errorRows)}
          tone={errorRows > 0 ? 'error' : 'default'}
        />
        <StatCard label={t('imports.preview.skipped')} value={formatCount(skippedRows)} />
      </StatGrid>
      <ImportTotalsChips job={job} />
      <PairsOfNoSize totals={job.totals} />
      {Boolean(job.totals.asFootwear) && (
        <Alert severity="info" sx={{ mb: 2 }}>
          {t('imports.preview.asFootwear', { articles: formatCount(job.totals.asFootwear ?? 0) })}
        </Alert>
      )}
      {(['newBrands', 'newCategories'] as const).map(
        (key) =>
          job[key].length > 0 && (
            <Alert key={key} severity="info" sx={{ mb: 2 }}>
              {t(`imports.preview.${key}`, { names: job[key].join(', ') })}
            </Alert>
          ),
      )}
      {job.errors.length > 0 && <Problems job={job} />}
      {skipped.length > 0 && (
        <SectionCard title={t('imports.preview.skippedList')}>
          <Typography variant="body2">{joinParts(...skipped)}</Typography>
        </SectionCard>
      )}
      {job.preview.length > 0 && <FirstRows job={job} />}
    </>
  );
}

/**
 * The table has one line per error and not per row of the file, which is why its limit is compared
 * with errors.length and not with errorRows. Its height is capped too, so a long list does not
 * push the sample rows far down the page.
 */
function Problems({ job: { errors, errorsTruncated } }: { job: ImportJob }) {
  const t = useT();
  return (
    <SectionCard flush title={t('imports.preview.errorList')}>
      <DataTable
        bare
        label={t('imports.preview.errorList')}
        maxHeight={420}
        rows={errors.slice(0, MOST_ERRORS)}
        columns={[
          { header: t('imports.preview.row'), cell: ({ row }) => row, align: 'right', width: 64 },
          { header: t('imports.preview.column'), cell: ({ field }) => importFieldLabel(field) },
          {
            header: t('imports.preview.problem'),
            // A code without a message of its own gets the OTHER text. The details are optional:
            // they are handed to the message and, where present, also add the article number and
            // the size, which help to find the fault in the file.
            cell: ({ code, details }) => (
              <Box sx={{ minWidth: 200, color: THEME_COLOURS.alert }}>
                {joinParts(
                  tOr(`imports.rowErrors.${code}`, t('imports.rowErrors.OTHER'), details),
                  details?.articleNo,
                  shownSize(details?.size),
                )}
              </Box>
            ),
          },
          { header: t('imports.preview.value'), cell: ({ value }) => value || '—' },
        ]}
      />
      {(errorsTruncated || errors.length > MOST_ERRORS) && (
        <Typography variant="caption" component="p" color="textSecondary" sx={{ px: 2, py: 1 }}>
          {t('imports.preview.moreErrors')}
        </Typography>
      )}
    </SectionCard>
  );
}
