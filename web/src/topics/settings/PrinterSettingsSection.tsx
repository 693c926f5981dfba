/*
 * Edits the printer settings kept on this device, and prints a test page with them. The form
 * starts from the stored settings, while the bill paper is held apart so that an untouched one can
 * go on following the shop. Save, Next and the test print all write through `store`, and Next does
 * so only when something changed. In a browser the printer selects are disabled and the choices
 * that need the desktop shell are left out.
 */
import { type Paper, PAPERS } from '@mirvo/domain/print.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Alert from '@mui/material/Alert';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import Stack from '@mui/material/Stack';
import { useQuery } from '@tanstack/react-query';
import { type SyntheticEvent, useState } from 'react';
import { isDesktop } from '#platform/bridge.ts';
import { useT } from '#platform/messages.ts';
import { useCurrentShop } from '#platform/shop.ts';
import { showToast } from '#platform/toast.ts';
import { billPaper, loadPrinterSettings, savePrinterSettings } from '#topics/print/printerSettings.ts';
import { listDesktopPrinters, printDocument } from '#topics/print/printService.ts';
import { testPrintPage } from '#topics/print/testPage.ts';
import { orNull } from '#ui/bindings.ts';
import { FieldGrid } from '#ui/FieldGrid.tsx';
import { IntegerField } from '#ui/IntegerField.tsx';
import { isSame } from '#ui/merge.ts';
import { toOptions, withEmpty } from '#ui/options.ts';
import { OptionSelect } from '#ui/OptionSelect.tsx';
import { SectionCard } from '#ui/SectionCard.tsx';
import { SwitchRow } from '#ui/SwitchRow.tsx';
import { mayHideFields } from '#ui/unreadFields.ts';
import { useForm } from '#ui/useForm.ts';
import { SECTION_WIDTH } from './SettingsSectionFrame.tsx';

const LABEL_PRINT_MODES = ['A4_SHEET', 'HTML_TAG', 'TSPL'] as const;

interface Props {
  /** For a Next button elsewhere, which submits the form by this id. */
  formId?: string;
  /**
   * Runs after a submit from a button outside the form, not after the form's own Save.
   */
  onNext?: () => void;
}

/** The printers of this device. They never reach the server, so anybody may change them. */
export function PrinterSettingsSection({ formId, onNext }: Props) {
  const t = useT();
  const desktop = isDesktop();
  const shop = useCurrentShop().data;
  const { values, field, set } = useForm(loadPrinterSettings);
  // Stays undefined until the user picks a paper. That tells a choice apart from a paper that is
  // merely shown, which `submit` relies on.
  const [chosenPaper, choosePaper] = useState<Paper>();
  // Worked out on each render, so a shop that loads late still sets the paper shown. With nothing
  // stored here and a shop template of THERMAL80, the select shows THERMAL80 until another paper
  // is picked.
  const invoicePaper = chosenPaper ?? billPaper(shop?.settings);
  // While the list loads, or if reading it fails, there are no printers and the selects offer just
  // the system default.
  const printers = useQuery({ queryKey: ['printers'], queryFn: listDesktopPrinters, retry: false }).data ?? [];

  const printerOptions = withEmpty(
    t('printers.systemDefault'),
    printers.map(({ name, isDefault }) => ({
      value: name,
      label: isDefault ? `${name} (${t('printers.default')})` : name,
    })),
  );
  const printerField = (key: 'invoicePrinter' | 'receiptPrinter' | 'tagPrinter') => ({
    options: printerOptions,
    disabled: !desktop,
    ...orNull(field(key)),
  });
  // Only the desktop shell can send raw commands to a printer.
  const labelModes = LABEL_PRINT_MODES.filter((mode) => desktop || mode !== 'TSPL');
  // A stored TSPL is not among the modes offered in a browser, so A4_SHEET is shown instead. Only
  // the display changes: `values.tagMode` keeps TSPL, and saving other fields in the browser
  // writes it back unchanged.
  const labelMode = labelModes.includes(values.tagMode) ? values.tagMode : 'A4_SHEET';

  // Writes the paper shown along with the other values, so any store fixes the paper for this
  // device. On failure it has already shown the error, and the caller need only look at the
  // result.
  function store(): boolean {
    const stored = savePrinterSettings({ ...values, invoicePaper });
    if (!stored) showToast(t('errors.UNKNOWN'), 'error');
    return stored;
  }

  function submit(event: SyntheticEvent<HTMLFormElement, SubmitEvent>) {
    event.preventDefault();
    // When this answers false the submit ends here: nothing is stored and `onNext` does not run.
    if (!mayHideFields()) return;
    // The form's own Save button lies inside it, while a Next button joined by `formId` does not.
    // A submit that names no submitter also counts as Next, since `contains(null)` is false.
    if (event.currentTarget.contains(event.nativeEvent.submitter)) {
      if (store()) showToast(t('common.saved'));
      return;
    }
    // A device on which nothing was chosen goes on following the shop's bill paper.
    if (chosenPaper || !isSame(values, loadPrinterSettings())) store();
    // Reached whether or not there was anything to store.
    onNext?.();
  }

  // MUI buttons have the type "button" unless told otherwise, so this click does not also submit
  // the form.
  function printTest() {
    // The print service picks its printer from what is stored.
    if (!store()) return;
    const page = testPrintPage(invoicePaper, shop?.name ?? t('common.appName'), t('printers.testLine'));
    // Prints one copy whatever `values.copies` says. The promise is not awaited, so its rejection
    // is caught here and shown as a toast.
    printDocument(page, { paper: invoicePaper, copies: 1 }).catch(() => showToast(t('printers.testFailed'), 'error'));
  }

  return (
    <SectionCard title={t('printers.title')}>
      <Stack
        component="form"
        id={formId}
        noValidate
        onSubmit={submit}
        sx={{ gap: 2.5, maxWidth: SECTION_WIDTH, pt: 0.5 }}
      >
        {!desktop && <Alert severity="info">{t('printers.browserNote')}</Alert>}
        <FieldGrid minWidth={240}>
          <OptionSelect
            label={t('printers.invoicePaper')}
            options={toOptions(PAPERS, (paper) => t(`printers.papers.${paper}`))}
            value={invoicePaper}
            onChange={choosePaper}
          />
          <IntegerField
            label={t('printers.copies')}
            min={1}
            max={5}
            value={values.copies}
            onChange={(copies) => set({ copies: copies ?? 1 })}
          />
          <OptionSelect label={t('printers.invoicePrinter')} {...printerField('invoicePrinter')} />
          <OptionSelect label={t('printers.receiptPrinter')} {...printerField('receiptPrinter')} />
          <OptionSelect
            label={t('printers.labelMode')}
            helperText={t('printers.labelSizeNote')}
            options={toOptions(labelModes, (mode) => t(`printers.labelModes.${mode}`))}
            {...field('tagMode')}
            value={labelMode}
          />
          {labelMode !== 'A4_SHEET' && (
            <OptionSelect label={t('printers.labelPrinter')} {...printerField('tagPrinter')} />
          )}
        </FieldGrid>
        {desktop && <SwitchRow label={t('printers.silent')} help={t('printers.silentHelp')} {...field('silent')} />}
        <Box sx={{ display: 'flex', flexWrap: 'wrap', gap: 1 }}>
          <Button type="submit" variant="contained" sx={{ minWidth: 120 }}>
            {t('common.save')}
          </Button>
          <Button variant="outlined" startIcon={<PrintOutlinedIcon />} onClick={printTest}>
            {t('printers.testPrint')}
          </Button>
        </Box>
      </Stack>
    </SectionCard>
  );
}
