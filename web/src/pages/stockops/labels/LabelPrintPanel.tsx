/*
 * Shows a tab's list next to the print choices and runs printing in two steps. The first step gets
 * the entries from the tab, prints them and keeps the record that comes back. The second step
 * sends that record to the history, once the user confirms that the labels came out. Layout and
 * switches start from the shop's settings and live in a form here, while the tag printer is saved
 * with the device's printer settings. The tabs supply the count, the sample and the entries, and
 * may ask to be told after the confirmation.
 */
import type { LabelJob, LabelJobEntry, PrintedJobRequest } from '@mirvo/domain/api/labels.ts';
import type { Shop } from '@mirvo/domain/api/shop.ts';
import {
  isSheetLabelSize,
  labelOptionsFromSettings,
  labelsAcross,
  rollRowSize,
  type LabelEntry,
  type LabelLayout,
} from '@mirvo/domain/labelModel.ts';
import { isValidPriceCodeWord } from '@mirvo/domain/priceCode.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import Typography from '@mui/material/Typography';
import { useQuery } from '@tanstack/react-query';
import { useState, type ReactNode } from 'react';
import { useT, type Translate } from '#platform/messages.ts';
import { useCurrentStaffRights } from '#platform/rights.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { billPaper, loadPrinterSettings, savePrinterSettings } from '#topics/print/printerSettings.ts';
import { listDesktopPrinters } from '#topics/print/printService.ts';
import { LABEL_LAYOUTS } from '#topics/tags/labelLayouts.ts';
import { LabelPreview } from '#topics/tags/LabelPreview.tsx';
import { labelPrintMode } from '#topics/tags/printLabels.ts';
import { ButtonRow } from '#ui/ButtonRow.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { Loaded } from '#ui/Loaded.tsx';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchField } from '#ui/SwitchField.tsx';
import { useForm } from '#ui/useForm.ts';
import { usePosting } from '#ui/usePosting.ts';
import { markPrinted } from './api.ts';
import { printLabelJob } from './printLabelJob.ts';

interface Job {
  kind: LabelJob['kind'];
  /**
   * Labels in all, shown on the print button. At 0 the button is disabled.
   */
  count: number;
  /**
   * Undefined while the tab has nothing to show, and then the preview is left out.
   */
  sample: LabelEntry | undefined;
  /**
   * Called when printing starts, not on render, so a tab may fetch here. Entries that are already
   * at hand can be returned directly.
   */
  getEntries: () => LabelJobEntry[] | Promise<LabelJobEntry[]>;
  /**
   * Runs after the record is saved, not after the printing itself.
   */
  onPrinted?: () => void;
}

/** A tab's list, given as the children, with the print choices beside it. */
export function LabelPrintPanel({ children, ...job }: Job & { children: ReactNode }) {
  const t = useT();
  const shop = useCurrentShop();
  return (
    <Box
      sx={{
        display: 'grid',
        gridTemplateColumns: { xs: 'minmax(0, 1fr)', lg: 'minmax(0, 3fr) minmax(320px, 2fr)' },
        columnGap: 2,
        alignItems: 'start',
      }}
    >
      <div>{children}</div>
      <SectionCard title={t('stockops.labels.printTitle')}>
        <Loaded query={shop}>{(loaded) => <PrintChoices shop={loaded} {...job} />}</Loaded>
      </SectionCard>
    </Box>
  );
}

/**
 * Tells the user where the labels will go. Raw printing is checked first, then sheets, and what
 * remains is a roll printed through the browser, whose text is given the row size.
 */
function destinationText(t: Translate, layout: LabelLayout): string {
  if (labelPrintMode(layout.size) === 'TSPL') return t('stockops.labels.modeTspl');
  return isSheetLabelSize(layout.size)
    ? t('stockops.labels.modeSheet')
    : t('stockops.labels.modeBrowser', rollRowSize(layout));
}

function PrintChoices({ shop, kind, count, sample, getEntries, onPrinted }: Job & { shop: Shop }) {
  const t = useT();
  const { can, special } = useCurrentStaffRights();
  // The code word is needed to turn a cost into its coded form. It stays null unless the staff
  // member may see costs and the shop's word is valid, and a null word also hides the coded cost
  // switch.
  const word =
    special('seeCost') && isValidPriceCodeWord(shop.settings.priceCodeWord) ? shop.settings.priceCodeWord : null;
  // Read from the shop once, when this component mounts, which is after the shop has loaded. The
  // coded switch shows for ARTICLE only, so for the other kinds the shop's setting stands.
  const form = useForm(() => ({
    ...labelOptionsFromSettings(shop.settings, shop.name),
    coded: shop.settings.label.priceCode,
  }));
  // Turning the switch off passes null as the word, and a null word is how the print step knows
  // that no coded cost is wanted.
  const options = { ...form.values, priceCodeWord: form.values.coded ? word : null };
  const tagPrinter = useTagPrinter(shop);
  // The record of the last print that is not yet confirmed. It stays when saving fails, so a
  // second try sends the same id, and a further print replaces it. The question about it is shown
  // only to staff who may create labels.
  const [unconfirmed, setUnconfirmed] = useState<PrintedJobRequest | null>(null);
  const relabel = kind === 'RELABEL';

  // Entries are fetched before printing, so an error in either step ends up in the same alert and
  // leaves no new record to confirm.
  const print = usePosting(async () => printLabelJob(kind, await getEntries(), options), {
    inline: true,
    onSuccess: setUnconfirmed,
  });
  // Refreshes the label queries, history and relabel list included, and the article queries.
  const confirm = usePosting(markPrinted, {
    inline: true,
    success: t(relabel ? 'stockops.labels.relabelDone' : 'stockops.labels.savedHistory'),
    refresh: [['labels'], ['article']],
    onSuccess: () => {
      // Clears the question first, then lets the tab reset its own list.
      setUnconfirmed(null);
      onPrinted?.();
    },
  });

  function chooseLayout(id: string) {
    // Layout ids have the form size_across, the same text that the select builds as its value from
    // the current options. An id that is not in the list changes nothing.
    const layout = LABEL_LAYOUTS.find((one) => one.id === id);
    // Both are set together, as a layout is a pair of size and labels across.
    if (layout) form.set({ size: layout.size, up: layout.up });
  }

  return (
    <Stack spacing={2}>
      <OptionSelect<string>
        label={t('stockops.labels.layout')}
        value={`${options.size}_${labelsAcross(options)}`}
        onChange={chooseLayout}
        options={LABEL_LAYOUTS.map(({ id }) => ({ value: id, label: t(`stockops.labels.layouts.${id}`) }))}
      />
      {tagPrinter.names.length > 0 && !isSheetLabelSize(options.size) && (
        <OptionSelect
          label={t('stockops.labels.printer')}
          value={tagPrinter.chosen}
          onChange={tagPrinter.choose}
          options={withEmpty(t('stockops.labels.askPrinter'), toOptions(tagPrinter.names, String))}
        />
      )}
      <ButtonRow sx={{ mt: 1 }}>
        <SwitchField label={t('stockops.labels.showShop')} {...form.field('showShop')} />
        <SwitchField label={t('common.colour')} {...form.field('showColour')} />
        {!relabel && <SwitchField label={t('common.mrp')} {...form.field('showMrp')} />}
        {kind === 'ARTICLE' && word && <SwitchField label={t('stockops.labels.codedCost')} {...form.field('coded')} />}
      </ButtonRow>
      {sample && (
        <div>
          <Typography variant="caption" color="textSecondary">
            {t('stockops.labels.preview')}
          </Typography>
          <LabelPreview entry={sample} options={options} />
        </div>
      )}
      <Typography variant="caption" color="textSecondary">
        {destinationText(t, options)}
      </Typography>
      <ErrorAlert error={print.error ?? confirm.error} />
      {unconfirmed && can('labels', 'create') && (
        <Alert severity="info">
          {t(relabel ? 'stockops.labels.askRelabelled' : 'stockops.labels.askPrinted')}
          <ButtonRow sx={{ mt: 1 }}>
            <Button variant="outlined" color="inherit" loading={confirm.busy} onClick={() => confirm.run(unconfirmed)}>
              {t('stockops.labels.markPrinted')}
            </Button>
          </ButtonRow>
        </Alert>
      )}
      <Button
        size="large"
        variant="contained"
        startIcon={<PrintOutlinedIcon />}
        disabled={count === 0 || confirm.busy}
        loading={print.busy}
        onClick={() => print.run()}
      >
        {t('stockops.labels.print', { count })}
      </Button>
    </Stack>
  );
}

/** The desktop's printers, and the one that this device prints tags on. */
function useTagPrinter({ settings }: Shop) {
  // An empty string means that no printer is chosen, which the select offers as its empty option.
  const [chosen, setChosen] = useState(() => loadPrinterSettings().tagPrinter ?? '');
  const { data: listed = [] } = useQuery({
    queryKey: ['desktop', 'printers'],
    queryFn: listDesktopPrinters,
    retry: false,
  });
  // A network printer is named by its address, and is in no list.
  const names =
    listed.length > 0 ? [...new Set([...listed.map((printer) => printer.name), chosen])].filter(Boolean) : [];

  function choose(name: string) {
    // The settings are loaded again right before saving, so that the other printer choices on this
    // device are kept. The empty choice is stored as null.
    savePrinterSettings({ ...loadPrinterSettings(), invoicePaper: billPaper(settings), tagPrinter: name || null });
    setChosen(name);
  }

  return { names, chosen, choose };
}
