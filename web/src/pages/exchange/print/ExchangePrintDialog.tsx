/*
 * Adapts the shared paper dialog to exchange documents: both of its actions end in one print
 * callback, told apart by asPdf, and failures use the exchange texts.
 */
import type { Paper } from '@mirvo/domain/print.ts';
import { PrintPaperDialog } from '#topics/billing/PrintPaperDialog.tsx';
import { exchangeErrorText } from '../exchangeError.ts';

interface Props {
  title: string;
  print: (paper: Paper, asPdf: boolean) => unknown;
  onClose: () => void;
}

export function ExchangePrintDialog({ print, ...dialog }: Props) {
  return (
    <PrintPaperDialog
      {...dialog}
      ofExchange
      onPrint={(paper) => print(paper, false)}
      onPdf={(paper) => print(paper, true)}
      errorText={exchangeErrorText}
    />
  );
}
