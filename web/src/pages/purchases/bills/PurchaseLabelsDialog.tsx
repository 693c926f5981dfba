/*
 * Offers a dialog for printing a purchase's labels, with paper and content choices, a preview and
 * a number of copies for each variant. Shop settings and label rows are loaded; what the user
 * picks is kept apart in two forms and laid over them on every render, giving the `options` and
 * `entries` that the preview, the count and the printing all share. Nothing chosen here is saved
 * back to the shop settings.
 */
import type { PurchaseLabelRow } from '@mirvo/domain/api/purchases.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import {
  isSheetLabelSize,
  type LabelOptions,
  labelOptionsFromSettings,
  labelsAcross,
  rollRowSize,
} from '@mirvo/domain/labelModel.ts';
import { isValidPriceCodeWord } from '@mirvo/domain/priceCode.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { LABEL_LAYOUTS } from '#topics/tags/labelLayouts.ts';
import { LabelPreview } from '#topics/tags/LabelPreview.tsx';
import { labelPrintMode, printLabels } from '#topics/tags/printLabels.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { Caption } from '../documents/Caption.tsx';
import { useCanSeeCost } from '../purchasing.ts';
import { purchaseLabelsQuery } from './api.ts';
import { type CountedLabel, LabelCopies } from './LabelCopies.tsx';

export function PrintLabelsButton({ purchaseId }: { purchaseId: string }) {
  const t = useT();
  // The dialog is mounted only while open, so the labels are not queried before that, and the
  // choices and typed counts start afresh at each opening.
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button variant="contained" startIcon={<PrintOutlinedIcon />} onClick={() => setOpen(true)}>
        {t('purchases.labels.button')}
      </Button>
      {open && <PurchaseLabelsDialog purchaseId={purchaseId} onClose={() => setOpen(false)} />}
    </>
  );
}

/** One entry for each variant, with as many copies as were typed, else as it has rows. */
function entriesOf(rows: readonly PurchaseLabelRow[], typed: Record<string, number>): CountedLabel[] {
  // Rows A, A, B with 5 typed for A give A five copies and B one. A typed 0 is kept, because `??`
  // falls back only when nothing was typed. Variants stay in the order of their first row, which
  // also supplies the label's details, and the spread leaves the cached rows untouched.
  return [...Map.groupBy(rows, (row) => row.variantId)].flatMap(([variantId, same]) =>
    same.slice(0, 1).map((row) => ({ ...row, copies: typed[variantId] ?? same.length })),
  );
}

function PurchaseLabelsDialog({ purchaseId, onClose }: { purchaseId: string; onClose: () => void }) {
  const t = useT();
  const seeCost = useCanSeeCost();
  const shop = useCurrentShop();
  const rows = useQuery(purchaseLabelsQuery(purchaseId));
  // Holds only the options changed in this dialog, so untouched ones keep following the shop's
  // settings.
  const chosen = useForm<Partial<LabelOptions>>({});
  const copies = useForm<Record<string, number>>({});

  // Later spreads win: shop settings, then the user's choices, then the cost rule. The last must
  // stay last, so that the price code word is removed for a viewer without the cost right even
  // when the settings switch it on.
  const options = {
    ...labelOptionsFromSettings(shop.data?.settings, shop.data?.name),
    ...chosen.values,
    ...(!seeCost && { priceCodeWord: null }),
  };
  const word = shop.data?.settings.priceCodeWord;
  const entries = entriesOf(rows.data?.labels ?? [], copies.values);
  // Previews the first entry that will be printed. If all counts are 0 it falls back to the first
  // entry, so clearing the copies does not remove the preview or the fields; it is undefined only
  // when there are no labels.
  const sample = entries.find((entry) => entry.copies > 0) ?? entries[0];
  const count = sumOf(entries, (entry) => entry.copies);
  // The callback uses the entries and options of the current render, so what is printed matches
  // the preview and the count on the button.
  const printing = usePosting(() => printLabels(entries, options), { inline: true });
  // True only for sizes that are not sheets and that print in HTML mode. The help text then names
  // the size of one roll row, which depends on the chosen options.
  const inPrintWindow = !isSheetLabelSize(options.size) && labelPrintMode(options.size) === 'HTML';

  // Loaded waits for the shop first and for the rows after that, and `unknown` lets it take either
  // query. Printing stays disabled while the count is 0 or the shop has not arrived, since the
  // options would lack its settings.
  return (
    <AppDialog
      title={t('purchases.labels.title')}
      onClose={onClose}
      actions={
        <>
          {Boolean(printing.error) && (
            <Box sx={{ width: '100%' }}>
              <ErrorAlert error={printing.error} />
            </Box>
          )}
          <Button onClick={onClose}>{t('common.close')}</Button>
          <Button
            variant="contained"
            disabled={count === 0 || !shop.data}
            loading={printing.busy}
            onClick={() => printing.run()}
          >
            {t('purchases.labels.print', { count })}
          </Button>
        </>
      }
    >
      <Loaded<unknown> query={shop.data ? rows : shop}>
        {() => (
          <>
            <LabelChoices
              options={options}
              word={seeCost && isValidPriceCodeWord(word) ? word : null}
              onChange={chosen.set}
            />
            {sample && (
              <div>
                <Typography variant="caption" color="textSecondary">
                  {t('purchases.labels.preview')}
                </Typography>
                <LabelPreview entry={sample} options={options} />
              </div>
            )}
            {sample ? (
              <LabelCopies entries={entries} onChange={copies.set} />
            ) : (
              <Alert severity="info">{t('purchases.labels.none')}</Alert>
            )}
            {inPrintWindow && <Caption>{t('purchases.labels.browserHelp', rollRowSize(options))}</Caption>}
          </>
        )}
      </Loaded>
    </AppDialog>
  );
}

interface ChoicesProps {
  options: LabelOptions;
  /** The code word, where the coded cost may be printed. */
  word: string | null;
  /**
   * Takes just the changed options, to be laid over the earlier choices.
   */
  onChange: (patch: Partial<LabelOptions>) => void;
}

/**
 * The select finds its current value by joining size and labels across with an underscore, so the
 * id of each layout must be built the same way or the choice would not show. The coded cost switch
 * exists only when there is a word: on stores that word, off stores null.
 */
function LabelChoices({ options, word, onChange }: ChoicesProps) {
  const t = useT();
  function choosePaper(chosenId: string) {
    // One paper choice sets both size and number across, in a single patch so that they cannot
    // disagree. An id not in the list changes nothing.
    const layout = LABEL_LAYOUTS.find(({ id }) => id === chosenId);
    if (layout) onChange({ size: layout.size, up: layout.up });
  }
  return (
    <div>
      <OptionSelect<string>
        label={t('purchases.labels.layout')}
        options={LABEL_LAYOUTS.map(({ id }) => ({ value: id, label: t(`purchases.labels.layouts.${id}`) }))}
        value={`${options.size}_${labelsAcross(options)}`}
        onChange={choosePaper}
      />
      <Box sx={{ display: 'flex', flexWrap: 'wrap', mt: 1 }}>
        <SwitchField
          label={t('purchases.labels.showShop')}
          value={options.showShop}
          onChange={(showShop) => onChange({ showShop })}
        />
        <SwitchField
          label={t('common.colour')}
          value={options.showColour}
          onChange={(showColour) => onChange({ showColour })}
        />
        <SwitchField label={t('common.mrp')} value={options.showMrp} onChange={(showMrp) => onChange({ showMrp })} />
        {word && (
          <SwitchField
            label={t('purchases.labels.codedCost')}
            value={options.priceCodeWord !== null}
            onChange={(on) => onChange({ priceCodeWord: on ? word : null })}
          />
        )}
      </Box>
    </div>
  );
}
