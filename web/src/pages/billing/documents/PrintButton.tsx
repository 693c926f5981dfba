/*
 * Offers printing behind a single button, which opens the paper dialog. The choice made there goes
 * to the caller's one callback, whose flag tells paper from PDF.
 */
import type { Paper } from '@mirvo/domain/print.ts';
import PrintOutlinedIcon from '@mui/icons-material/PrintOutlined';
import Button from '@mui/material/Button';
import { useState } from 'react';
import { useT } from '#platform/messages.ts';
import { PrintPaperDialog } from '#topics/billing/PrintPaperDialog.tsx';

interface Props {
  /** The document's number. */
  title: string;
  variant: 'contained' | 'outlined';
  /**
   * Called with the chosen paper, and with `asPdf` true only from the dialog's PDF choice. What it
   * returns is passed on to the dialog.
   */
  print: (paper: Paper, asPdf: boolean) => unknown;
}

/** Asks for the paper, then prints the document or saves it as a PDF. */
export function PrintButton({ title, variant, print }: Props) {
  const t = useT();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Button variant={variant} startIcon={<PrintOutlinedIcon />} onClick={() => setOpen(true)}>
        {t('common.print')}
      </Button>
      <PrintPaperDialog
        open={open}
        title={title}
        onPrint={(paper) => print(paper, false)}
        onPdf={(paper) => print(paper, true)}
        onClose={() => setOpen(false)}
      />
    </>
  );
}
