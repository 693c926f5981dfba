/*
 * Shows how the columns of an uploaded file are matched to the import's fields and lets the user
 * change the matches. MatchSection draws the facts about the file, the sheet choice, the size
 * columns and the leftovers from the job, while ColumnSelects draws a select for each field that
 * the server lists. Neither holds a choice in state of its own. What the user has picked sits in
 * steps.chosen and wins over the job's value, and changes go back through steps.chooseSheet and
 * steps.match.
 */
import type { ImportJob } from '@mirvo/domain/api/imports.ts';
import { columnLetters, importKindKey, NOT_IN_FILE } from '@mirvo/domain/imports.ts';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import LinearProgress from '@mui/material/LinearProgress';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useT } from '#platform/messages.ts';
import { translateCodeOrUnknown } from '#ui/codeLabels.ts';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { ToneChip } from '#ui/ToneChip.tsx';
import { importFieldsQuery } from './api.ts';
import { importFieldLabel, withColumn } from './mapping.ts';
import type { ImportSteps } from './useImportSteps.ts';

interface Props {
  job: ImportJob;
  steps: ImportSteps;
}

/**
 * The sheet select needs steps.file as well as a second sheet, because uploadImport sends the file
 * along with the sheet name. A job that is open without its file can still have its columns
 * matched, since rematchImport sends nothing but the mapping.
 */
export function MatchSection({ job, steps }: Props) {
  const t = useT();
  const { fileName, sheet, headerRow, dataRows, missingRequired } = job;
  const sheets = job.sheets ?? [];
  // Columns without a size add an empty list, which flatMap drops. Sizes of undefined, '6' and '7'
  // thus become ['6', '7'], and a file with no size columns leaves the chips out.
  const sizes = job.columns.flatMap(({ size }) => size ?? []);
  const unused = job.unusedColumns ?? [];
  const layout = translateCodeOrUnknown('imports.layouts', job.layout, 'imports.layouts.OTHER');
  return (
    <SectionCard title={t('imports.map.title')} actions={<ToneChip tone="accent" label={layout} />}>
      <Box sx={{ display: 'flex', flexDirection: 'column', gap: 2, '& .MuiAlert-root': { mb: 0 } }}>
        <Typography variant="body2" sx={{ overflowWrap: 'anywhere' }}>
          {t('imports.map.fileInfo', { file: fileName, sheet, row: headerRow, count: dataRows })}
        </Typography>
        {steps.file && sheets.length > 1 && (
          <OptionSelect
            label={t('imports.upload.sheet')}
            options={toOptions(sheets, (name) => name)}
            value={steps.chosen.sheet ?? sheet}
            onChange={steps.chooseSheet}
            sx={{ maxWidth: 360 }}
          />
        )}
        {missingRequired.length > 0 ? (
          <Alert severity="warning">
            {t('imports.map.missing', { fields: missingRequired.map(importFieldLabel).join(', ') })}
          </Alert>
        ) : (
          <Hint>{t('imports.map.hint')}</Hint>
        )}
        <ColumnSelects job={job} steps={steps} />
        {sizes.length > 0 && (
          <Box sx={{ display: 'flex', flexWrap: 'wrap', alignItems: 'center', gap: 0.75 }}>
            <Typography variant="body2">{t('imports.map.sizeCols')}</Typography>
            {sizes.map((size) => (
              <ToneChip key={size} tone="success" label={size} />
            ))}
          </Box>
        )}
        {unused.length > 0 && <Hint>{t('imports.map.unused', { columns: unused.join(', ') })}</Hint>}
        {steps.busy && <LinearProgress aria-label={t('common.loading')} />}
        <ErrorAlert error={steps.error} />
        {!job.ready && (
          <Button onClick={steps.uploadAnother} sx={{ alignSelf: 'flex-start' }}>
            {t('imports.commit.otherFile')}
          </Button>
        )}
      </Box>
    </SectionCard>
  );
}

function ColumnSelects({ job, steps }: Props) {
  const t = useT();
  const query = useQuery(importFieldsQuery(importKindKey(job.kind)));
  // The same mapping feeds the selects and goes into withColumn, so a new pick builds on what is
  // on screen and not on an older mapping in the job.
  const mapping = steps.chosen.mapping ?? job.mapping;
  // Size columns are filtered out, as MatchSection already lists them as chips and they are not
  // matched by hand. NOT_IN_FILE comes first and is also the value of a field with no entry in the
  // mapping, so a select has an option to show even when nothing matched. A blank header is
  // replaced by a text, with the column letters beside it to tell such columns apart.
  const options = [
    { value: NOT_IN_FILE, label: t('imports.map.notInFile') },
    ...job.columns
      .filter(({ size }) => !size)
      .map(({ index, header }) => ({
        value: index,
        label: joinParts(columnLetters(index), header || t('imports.map.noHeader')),
      })),
  ];
  return (
    <Loaded query={query}>
      {({ fields }) => (
        <FieldGrid columns={3} minWidth={220}>
          {fields.map(({ key, required }) => (
            <OptionSelect
              key={key}
              label={importFieldLabel(key) + (required ? ' *' : '')}
              options={options}
              value={mapping[key] ?? NOT_IN_FILE}
              onChange={(column) => steps.match(withColumn(fields, mapping, key, column))}
              error={job.missingRequired.includes(key)}
              disabled={steps.reading}
            />
          ))}
        </FieldGrid>
      )}
    </Loaded>
  );
}
