/*
 * Edits the sets of one article block, a row for each entry with its colour, ratio and count, and
 * beside them what a set holds and the pairs in total. It keeps no rows itself: each edit builds a
 * new array from `block.sets` and hands it to `onChange`, so the parent must store it and pass it
 * back. The ratios on offer are those of the article's size scale that `fittingRatios` lets
 * through.
 */
import { pairsPerSet } from '@mirvo/domain/footwear.ts';
import Box from '@mui/material/Box';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { colourLabel, pairsText, sizeLabel } from '#topics/footwear/labels.ts';
import { AddButton } from '#ui/AddButton.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { namedOptions, toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { TABULAR } from '#ui/theme.ts';
import { DeleteButton } from '../kit/fields.tsx';
import { Wrap } from '../kit/text.tsx';
import { fittingRatios, type ArticleEntryBlock, type SetEntryRow } from './blocks.ts';

/** Above the keys of rows that were typed before a reload. */
let setRowKeyCounter = Date.now();

/** A set's sizes, each over its pairs. */
export function SetMakeUp({ sizes, pairs }: { sizes: readonly string[]; pairs: readonly number[] }) {
  // The two lists belong together by position: the second number is the pairs of the second size.
  return (
    <Box sx={{ ...TABULAR, fontSize: 12, lineHeight: 1.35, whiteSpace: 'nowrap' }}>
      <Box sx={{ color: 'text.secondary' }}>{sizes.map(sizeLabel).join(' · ')}</Box>
      <b>{pairs.join(' · ')}</b>
    </Box>
  );
}

export function SetRows({ block, onChange }: { block: ArticleEntryBlock; onChange: (rows: SetEntryRow[]) => void }) {
  const t = useT();
  const { ratios, usual } = fittingRatios(block, useLookupMasters().ratiosFor(block.sizeScaleId));
  // `usual` falls back to the first fitting ratio, so it is missing only when none fits. The hooks
  // stand above this return because they must run on every render.
  if (!usual) return null;
  const rows = block.sets;
  const colours = block.colours.map((colour) => colour.name);
  // The count starts as null, and `buildWholesaleLines` leaves such a row out until one is typed.
  const add = () =>
    onChange([...rows, { key: ++setRowKeyCounter, colour: colours[0] ?? '', ratioId: usual.id, sets: null }]);

  return (
    <>
      {rows.map((row, index) => {
        // The patch goes over a copy of the row and keeps its `key`, so React keeps the same
        // fields while someone types in them.
        const change = (patch: Partial<SetEntryRow>) => onChange(rows.with(index, { ...row, ...patch }));
        // Undefined when the row's ratio is not among the fitting ones; its make-up and pairs are
        // then not shown.
        const ratio = ratios.find(({ id }) => id === row.ratioId);
        // With 6 pairs to a set, 5 sets show as 30 pairs; an empty or zero count shows no total.
        return (
          <Wrap key={row.key}>
            <OptionSelect
              label={t('common.colour')}
              options={toOptions(colours, colourLabel)}
              value={row.colour}
              onChange={(colour) => change({ colour })}
              sx={{ flex: '1 1 100px' }}
            />
            <OptionSelect
              amountNext
              label={t('wholesale.entry.setRatio')}
              options={namedOptions(ratios)}
              value={row.ratioId}
              onChange={(ratioId) => change({ ratioId })}
              sx={{ flex: '2 1 170px' }}
            />
            <IntegerField
              autoFocus
              label={t('wholesale.entry.sets')}
              max={9999}
              value={row.sets}
              onChange={(sets) => change({ sets })}
              sx={{ width: 84 }}
            />
            {ratio && <SetMakeUp {...ratio} />}
            {ratio && row.sets ? <b>{pairsText(pairsPerSet(ratio) * row.sets)}</b> : null}
            <DeleteButton onClick={() => onChange(rows.toSpliced(index, 1))} />
          </Wrap>
        );
      })}
      <div>
        <AddButton label={t('wholesale.entry.addSets')} size="small" onClick={add} />
      </div>
    </>
  );
}
