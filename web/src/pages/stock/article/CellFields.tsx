/*
 * Draws the input fields for whichever action was chosen on a single size, and tells whether
 * enough has been entered to go on. Adding a barcode has a scan field of its own; the other
 * actions share location and number of pairs, with extra fields depending on the form. All values
 * live in the two forms passed in, so nothing is kept here.
 */
import type { StockCell } from '@mirvo/domain/api/articles.ts';
import { BUCKET_REASONS, type BucketReason, KEPT_APART, type KeptApart } from '@mirvo/domain/footwear.ts';
import Alert from '@mui/material/Alert';
import Typography from '@mui/material/Typography';
import { digitsOnly } from '#hands/digits.ts';
import { useT } from '#platform/messages.ts';
import { LocationSelect } from '#topics/footwear/LocationSelect.tsx';
import { ScanField } from '#topics/footwear/ScanField.tsx';
import { joinParts } from '#ui/format.ts';
import { Hint } from '#ui/Hint.tsx';
import { toOptions } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { RadioField } from '#ui/RadioField.tsx';
import { TextInput } from '#ui/TextInput.tsx';
import type { Form } from '#ui/useForm.ts';
import type { CellForm } from './sizeCell.ts';

/** Where good pairs are put, and why. */
export interface Marking {
  to: KeptApart;
  reason: BucketReason;
}

/** What the forms of a size ask for, each its own share. */
export interface CellEntry {
  locationId: string | null;
  /**
   * Read only when pairs leave a bucket, that is for going back to good and for writing off.
   */
  source: KeptApart;
  /** Null until they are typed. */
  pairs: string | null;
  note: string;
  barcode: string;
}

/**
 * Each value is both the name of the count in a stock cell and part of message keys, so renaming
 * one affects both.
 */
const MARK_OF = { DAMAGED: 'damaged', SECONDS: 'seconds' } as const;
const SHORTEST_BARCODE = 3;

/**
 * For display 0 is a real answer, meaning no pairs on show, so only an empty field is incomplete.
 * The other forms need at least one pair: '0' passes for display but not for a write-off, and an
 * empty text turns into 0 and fails.
 */
export function isComplete(form: CellForm, pairs: string, barcode: string): boolean {
  if (form === 'addBarcode') return barcode.length >= SHORTEST_BARCODE;
  return form === 'display' ? pairs !== '' : Number(pairs) >= 1;
}

interface Props {
  form: CellForm;
  /** At the chosen location. */
  cell: StockCell;
  /**
   * Handed in beside the entry because the entry's own `pairs` is null until something is typed;
   * this one is always a text that the field can show.
   */
  pairs: string;
  entry: Form<CellEntry>;
  marking: Form<Marking>;
}

export function CellFields({ form, cell, pairs, entry, marking }: Props) {
  const t = useT();
  const { source, barcode } = entry.values;
  // A barcode belongs to the size and not to a place or a number of pairs, so this form ends here
  // without the fields below.
  if (form === 'addBarcode')
    return (
      <>
        <Hint>{t('stock.cell.addBarcodeHelp')}</Hint>
        <ScanField
          autoFocus
          label={t('stock.cell.supplierBarcode')}
          placeholder={t('footwear.scan.placeholder')}
          onCode={(code) => entry.set({ barcode: code })}
        />
        {barcode && (
          <Typography sx={{ overflowWrap: 'anywhere' }}>
            {t('stock.cell.barcodeRead')}: <b>{barcode}</b>
          </Typography>
        )}
      </>
    );

  // These two take pairs out of a bucket, so the bucket has to be picked and the limit comes from
  // it. With 10 in `qty` and 2 damaged, writing off damaged pairs shows up to 2, while marking
  // pairs as damaged shows up to 10.
  const fromApart = form === 'backToGood' || form === 'writeOff';
  const bucketName = (bucket: KeptApart) => t(`footwear.marks.${MARK_OF[bucket]}`);
  // Reads the count at the chosen location. A bucket with 0 pairs is shown but cannot be picked.
  const pairsIn = (bucket: KeptApart) => cell[MARK_OF[bucket]];
  return (
    <>
      <LocationSelect {...entry.field('locationId')} />
      {form === 'markDamaged' && (
        <div>
          <RadioField row {...marking.field('to')} options={toOptions(KEPT_APART, bucketName)} />
          <Hint variant="caption">{t(`stock.cell.${MARK_OF[marking.values.to]}Help`)}</Hint>
        </div>
      )}
      {fromApart && (
        <RadioField
          row
          {...entry.field('source')}
          options={KEPT_APART.map((value) => ({
            value,
            label: `${bucketName(value)} (${pairsIn(value)})`,
            disabled: pairsIn(value) === 0,
          }))}
        />
      )}
      {form === 'writeOff' && <Alert severity="warning">{t('stock.cell.writeOffWarn')}</Alert>}
      {form === 'display' && <Hint>{t('stock.cell.displayHelp')}</Hint>}
      <TextInput
        autoFocus
        inputMode="numeric"
        label={t(form === 'display' ? 'stock.cell.displayPairs' : 'stock.cell.pairs')}
        helperText={joinParts(
          t('stock.cell.upTo', { count: fromApart ? pairsIn(source) : cell.qty }),
          form === 'display' && `${t('stock.cell.display')}: ${cell.display}`,
        )}
        value={pairs}
        onChange={(typed) => entry.set({ pairs: digitsOnly(typed, 5) })}
      />
      {form === 'markDamaged' && (
        <OptionSelect
          label={t('stock.cell.why')}
          options={toOptions(BUCKET_REASONS, (reason) => t(`stock.bucketReason.${reason}`))}
          {...marking.field('reason')}
        />
      )}
      {form !== 'display' && <TextInput label={t('common.notes')} maxLength={180} {...entry.field('note')} />}
    </>
  );
}
