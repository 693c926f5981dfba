/*
 * Asks which paper to print on, then hands that paper to the caller's print or PDF action. The
 * choice starts at the shop's own bill paper and lives only as long as the dialog is open. Both
 * actions run through one posting job, which closes the dialog on success and otherwise leaves its
 * error to the alert at the foot. There, `errorText` words only an `ApiError`; any other failure
 * gets one fixed sentence.
 */
import { PAPERS, type Paper } from '@mirvo/domain/print.ts';
import PictureAsPdfOutlinedIcon from '@mui/icons-material/PictureAsPdfOutlined';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Box from '@mui/material/Box';
import Button from '@mui/material/Button';
import ToggleButton from '@mui/material/ToggleButton';
import Typography from '@mui/material/Typography';
import { useId, useState } from 'react';
import { useTypeAhead } from '#hands/typeAhead.ts';
import { ApiError } from '#platform/apiError.ts';
import { useT } from '#platform/messages.ts';
import { billPaper } from '#topics/print/printerSettings.ts';
import { AppDialog } from '#ui/AppDialog.tsx';
import { ErrorAlert } from '#ui/ErrorAlert.tsx';
import { THEME_COLOURS } from '#ui/theme.ts';
import { usePosting } from '#ui/usePosting.ts';
import { billingErrorText } from './billingError.ts';
import { useShopOrSnapshot } from './useShopOrSnapshot.ts';

/**
 * Hover is named as well, because MUI gives a selected button a hover fill of its own, which would
 * replace this one.
 */
const PAPER_BUTTON = {
  color: 'text.primary',
  '&.Mui-selected, &.Mui-selected:hover': { bgcolor: THEME_COLOURS.chipFill, borderColor: 'primary.main' },
};

/**
 * `papers` is only the front part of a key: the value of each paper is added to it after a dot. A
 * new paper therefore needs a message under both prefixes.
 */
const BILL_WORDS = {
  hint: 'billing.print.paper',
  pdf: 'billing.print.pdf',
  failed: 'billing.print.failed',
  papers: 'settings.templates',
} as const;
const EXCHANGE_WORDS = {
  hint: 'exchange.print.paper',
  pdf: 'exchange.print.pdf',
  failed: 'exchange.print.failed',
  papers: 'exchange.print',
} as const;

/**
 * Gets the paper that is selected when its button is pressed.
 */
type PaperAction = (paper: Paper) => unknown;

interface Props {
  /**
   * Can be left out by a caller that mounts the dialog only while it is wanted.
   */
  open?: boolean;
  title: string;
  /** The dialog closes when an action succeeds, and shows why when it fails. */
  onPrint: PaperAction;
  /**
   * Without it there is no PDF button.
   */
  onPdf?: PaperAction;
  /** Words the server's refusals. */
  errorText?: (error: unknown) => string;
  /** For the papers of an exchange, which are named in its own words. */
  ofExchange?: boolean;
  /**
   * Runs on cancel and also after a success, so it does not tell whether anything was printed.
   */
  onClose: () => void;
}

/**
 * The state sits in the inner component, which is unmounted on closing. Each opening thus starts
 * without the last choice or the last error.
 */
export function PrintPaperDialog({ open = true, ...props }: Props) {
  return open && <OpenPaperDialog {...props} />;
}

function OpenPaperDialog({ title, onPrint, onPdf, errorText = billingErrorText, ofExchange, onClose }: Props) {
  const t = useT();
  const captionId = useId();
  const words = ofExchange ? EXCHANGE_WORDS : BILL_WORDS;
  const shop = useShopOrSnapshot();
  // Stays undefined until a paper is pressed. Copying the default into it would freeze the paper
  // at the first drawing, while the shop's settings may arrive only later.
  const [chosen, setChosen] = useState<Paper>();
  const paper = chosen ?? billPaper(shop?.settings);
  // One job for both buttons: while either action runs, both are disabled, and a new run cannot
  // start beside it.
  const job = usePosting((action: PaperAction) => action(paper), { inline: true, onSuccess: onClose });
  useTypeAhead(job.busy && 'answer');

  return (
    <AppDialog
      title={title}
      maxWidth="xs"
      compact
      onClose={onClose}
      actions={
        <>
          <Button onClick={onClose}>{t('common.cancel')}</Button>
          {onPdf && (
            <Button
              variant="outlined"
              startIcon={<PictureAsPdfOutlinedIcon />}
              disabled={job.busy}
              onClick={() => void job.run(onPdf)}
            >
              {t(words.pdf)}
            </Button>
          )}
          <Button
            variant="contained"
            autoFocus
            startIcon={<PrintOutlinedIcon />}
            disabled={job.busy}
            onClick={() => void job.run(onPrint)}
          >
            {t('common.print')}
          </Button>
        </>
      }
    >
      <Box role="group" aria-labelledby={captionId} sx={{ display: 'grid', gridTemplateColumns: '1fr 1fr', gap: 1 }}>
        <Typography id={captionId} variant="body2" color="textSecondary" sx={{ gridColumn: '1 / -1' }}>
          {t(words.hint)}
        </Typography>
        {PAPERS.map((value) => (
          <ToggleButton
            key={value}
            value={value}
            color="primary"
            selected={value === paper}
            onChange={() => setChosen(value)}
            sx={PAPER_BUTTON}
          >
            {t(`${words.papers}.${value}`)}
          </ToggleButton>
        ))}
      </Box>
      <ErrorAlert
        error={job.error}
        errorText={(error) => (error instanceof ApiError ? errorText(error) : t(words.failed))}
      />
    </AppDialog>
  );
}
