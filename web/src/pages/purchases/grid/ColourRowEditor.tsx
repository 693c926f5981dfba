/*
 * Edits one colour of an article: its pairs by size and its rate, and on a supplier's bill also
 * discount, GST and free pairs, with the landing cost below. The row itself is not kept here. Each
 * field sends a patch through `onChange`, `BlockCard` merges it with `withRow`, and the changed
 * row comes back as a prop. What the server worked out arrives separately in `bill`, so the fields
 * work before any answer is there.
 */
import { formatPercent } from '@mirvo/domain/money.ts';
import { GST_SLABS_BP, purchaseRowKey } from '@mirvo/domain/purchasing.ts';
import CloseIcon from '@mui/icons-material/Close';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useState } from 'react';
import { useLookupMasters } from '#platform/masters.ts';
import { useT } from '#platform/messages.ts';
import { ColourDot } from '#topics/footwear/ColourDot.tsx';
import { colourLabel, pairsText } from '#topics/footwear/labels.ts';
import { SizeColourGrid } from '#topics/footwear/SizeColourGrid.tsx';
import { Hint } from '#ui/Hint.tsx';
import { IconAction } from '#ui/IconAction.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { PercentField } from '#ui/PercentField.tsx';
import { RupeeField } from '#ui/RupeeField.tsx';
import { LandingCost } from '../documents/LandingCost.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import type { BillTerms } from './billTerms.ts';
import { lacksRate, type PurchaseColourRow, type PurchaseEntryBlock, rowPairs } from './entryBlocks.ts';
import { SizeSetFillDialog } from './SizeSetFillDialog.tsx';

interface Props {
  block: PurchaseEntryBlock;
  row: PurchaseColourRow;
  /**
   * Without it there is no discount, GST, free button or landing cost, and the rate is labelled as
   * optional.
   */
  bill?: BillTerms;
  /**
   * False unless this colour was added last. `size` is there if a certain size was picked with it.
   */
  autoFocus: false | { size?: string };
  /**
   * Fields that the patch leaves out stay as they are, but `qty` and `free` are replaced whole,
   * not merged by size.
   */
  onChange: (patch: Partial<PurchaseColourRow>) => void;
  onRemove: () => void;
}

/**
 * The cap on the width holds from the `sm` breakpoint up; on narrower screens the fields may fill
 * their line.
 */
const FIELD = { flex: '1 1 110px', maxWidth: { sm: 150 } };

export function ColourRowEditor({ block, row, bill, autoFocus, onChange, onRemove }: Props) {
  const t = useT();
  const { colourHex, ratiosFor } = useLookupMasters();
  const seeCost = useCanSeeCost();
  // The dialog is mounted only while this is true, so each opening starts with an empty count.
  // What it fills in replaces the billed pairs of all the block's sizes: with sizes 6, 7 and 8, a
  // set of only 6 and 7 leaves 8 at 0. Free pairs stay.
  const [filling, setFilling] = useState(false);
  // Stays true after the first press, so a row that arrives with its free pairs showing does not
  // pass them to the grid as a new row.
  const [askedFree, setAskedFree] = useState(false);
  const ratios = ratiosFor(block.sizeScaleId);
  const pairs = rowPairs(row);
  // Undefined until a preview covers this colour. The key holds just article and colour, so
  // several rows of one colour share the same figures.
  const info = bill?.rowInfos.get(purchaseRowKey(block.articleId, row.colour));
  // Marked only after a save was tried. A rate of 0 counts as given, and a row with nothing but
  // free pairs needs none.
  const rateNeeded = bill?.tried && lacksRate(row);
  // The billed row must stay first, since the grid cuts this list to one entry while free pairs
  // are hidden. The keys are those of `value` and of the patch.
  const gridRows = [
    { key: 'qty', label: t('purchases.entry.billed') },
    { key: 'free', label: t('purchases.entry.free') },
  ];

  // While free pairs show, the grid gets `autoFocus` only if a size was picked too.
  return (
    <Stack spacing={1} role="group" aria-label={colourLabel(row.colour)}>
      <Box sx={{ display: 'flex', alignItems: 'center', gap: 1 }}>
        <ColourDot hex={row.hex ?? colourHex(row.colour)} />
        <Typography sx={{ fontWeight: 600 }}>{colourLabel(row.colour)}</Typography>
        <Hint sx={{ flexGrow: 1 }}>{pairs > 0 && pairsText(pairs)}</Hint>
        <IconAction size="small" label={t('purchases.entry.removeColour')} icon={CloseIcon} onClick={onRemove} />
      </Box>
      <SizeColourGrid
        sizes={block.sizes}
        rows={gridRows.slice(0, row.showFree ? 2 : 1)}
        ratios={ratios}
        dots={false}
        autoFocus={(!row.showFree || (autoFocus && autoFocus.size !== undefined)) && autoFocus}
        newRow={askedFree && 'free'}
        value={{ qty: row.qty, free: row.free }}
        onChange={({ qty = {}, free = {} }) => onChange({ qty, free })}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', columnGap: 1, rowGap: 1.5, pt: 0.5 }}>
        <RupeeField
          label={t(bill ? 'purchases.entry.rate' : 'purchases.entry.rateOptional')}
          value={row.rate}
          onChange={(rate) => onChange({ rate })}
          error={rateNeeded}
          sx={FIELD}
        />
        {bill && (
          <PercentField
            label={t('purchases.entry.discount')}
            value={row.discountBp}
            onChange={(discountBp) => onChange({ discountBp })}
            sx={FIELD}
          />
        )}
        {bill && (
          <GstSelect
            value={row.gstRateBp}
            applied={info?.gstRates ?? []}
            onChange={(gstRateBp) => onChange({ gstRateBp })}
          />
        )}
        <Button variant="outlined" onClick={() => setFilling(true)}>
          {t('purchases.sets.button')}
        </Button>
        {bill && (
          <Button
            variant={row.showFree ? 'contained' : 'outlined'}
            aria-pressed={row.showFree}
            onClick={() => {
              setAskedFree(true);
              // Emptied on both opening and closing, because `rowPairs` and `buildPurchaseLines`
              // count free pairs whether they show or not. With 10 billed and 2 free, closing
              // takes the row from 12 pairs back to 10.
              onChange({ showFree: !row.showFree, free: {} });
            }}
          >
            {t('purchases.entry.freeButton')}
          </Button>
        )}
      </Box>
      {rateNeeded && (
        <Typography variant="body2" color="error">
          {t('purchases.entry.rateNeeded')}
        </Typography>
      )}
      {bill && seeCost && pairs > 0 && (
        <Box sx={{ minHeight: 28 }}>{info && <LandingCost cost={info.landing} taxable={info.taxable} />}</Box>
      )}
      {filling && (
        <SizeSetFillDialog
          ratios={ratios}
          onFill={(bySize) =>
            onChange({ qty: Object.fromEntries(block.sizes.map((size) => [size, bySize[size] ?? 0])) })
          }
          onClose={() => setFilling(false)}
        />
      )}
    </Stack>
  );
}

interface GstProps {
  value: number | null;
  /** The rates that the server chose, which "Auto" shows once it has. */
  applied: readonly number[];
  onChange: (rateBp: number | null) => void;
}

function GstSelect({ value, applied, onChange }: GstProps) {
  const t = useT();
  const auto = t('purchases.entry.gstAuto');
  // Tested against null, so that a chosen rate of 0 is not taken for "Auto". Several applied rates
  // are joined by commas; an empty list falls back to the word itself.
  const shown = (value === null ? applied : [value]).map(formatPercent).join(', ') || auto;
  // The select has no null option, so 'auto' stands in for it and is turned back on the way out.
  return (
    <OptionSelect<number | 'auto'>
      label={t('purchases.entry.gst')}
      options={[
        { value: 'auto', label: auto },
        ...GST_SLABS_BP.map((rateBp) => ({ value: rateBp, label: formatPercent(rateBp) })),
      ]}
      value={value ?? 'auto'}
      onChange={(chosen) => onChange(chosen === 'auto' ? null : chosen)}
      shown={shown}
      sx={FIELD}
    />
  );
}
