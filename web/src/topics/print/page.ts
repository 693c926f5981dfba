import { isThermalPaper, type Paper } from '@mirvo/domain/print.ts';
import { type Content, html, trustedHtml } from './html.ts';

/** The faces that the page brings along end in "Variable"; the plain names find installed ones. */
const FONT_FAMILIES = ['Devanagari', 'Bengali', 'Tamil', 'Malayalam']
  .map((script) => `"Noto Sans ${script} Variable", "Noto Sans ${script}"`)
  .join(', ');

/**
 * What every paper shares, among it the classes of `gridTable`. Its last row goes with what stands under the table, unless
 * that would take the only row to the next sheet.
 */
const BASE_STYLES = `
  * { box-sizing: border-box; print-color-adjust: exact; }
  html, body { margin: 0; padding: 0; }
  body { color: #000; font-family: "Noto Sans", ${FONT_FAMILIES}, Arial, sans-serif; overflow-wrap: break-word; }
  table { width: 100%; border-collapse: collapse; }
  tr, .keep { break-inside: avoid; }
  .closing, .under { break-before: avoid; }
  tr:first-child + .closing + .under { break-before: auto; }
  th, td { text-align: left; vertical-align: top; }
  .grid > * > tr > * { border: 1px solid #000; }
  .grid > * > .under > td { border: 0; padding: 0; }
  .grid th { background: #f2f2f2; }
  .r { text-align: right; white-space: nowrap; }
  .c { text-align: center; }
  .b { font-weight: 700; }
  .whole { white-space: nowrap; }
  svg { max-width: 100%; vertical-align: top; }`;

/** CSS cannot name a page of open length, so a roll gets only its margin here and its size from the printer. */
export function pageRule(paper: Paper, marginMm: number): string {
  return `@page { ${isThermalPaper(paper) ? '' : `size: ${paper}; `}margin: ${marginMm}mm; }`;
}

interface Page {
  lang: string;
  title: string;
  /** Written by a layout; never holds a value from a record. */
  styles: string;
  body: Content;
}

/** The complete document that the print service takes. */
export function htmlPage({ lang, title, styles, body }: Page): string {
  return html`<!doctype html>
    <html lang="${lang}">
      <head>
        <meta charset="utf-8" />
        <title>${title}</title>
        ${trustedHtml(`<style>${BASE_STYLES}\n${styles}</style>`)}
      </head>
      <body>
        ${body}
      </body>
    </html>`.markup;
}
