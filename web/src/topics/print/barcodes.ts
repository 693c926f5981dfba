import { barcodeSvg } from '@mirvo/domain/code128.ts';
import type { Paper } from '@mirvo/domain/print.ts';
import { block, type Content, type Html, trustedHtml } from './html.ts';

/** The barcode under a slip's title; nothing when the text cannot be encoded. */
export function slipBarcode(text: string, paper: Paper, barHeight: number, showText: boolean): Content {
  return block('barcode', trustedHtml(barcodeSvg(text, paper === 'THERMAL58' ? 180 : 230, barHeight, showText)));
}

/** Fills its box. Left to itself the image would keep its proportions, and on a low label grow too thin to scan. */
export function stretchedBarcode(text: string, width = 220, barHeight = 40): Html {
  return trustedHtml(barcodeSvg(text, width, barHeight, false).replace('<svg ', '<svg preserveAspectRatio="none" '));
}
