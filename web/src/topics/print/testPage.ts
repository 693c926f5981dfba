/*
 * Builds a small HTML page for a test print, with a heading, one line of text and the current time
 * between two dashed rules, sized for either a thermal roll or a sheet.
 */
import { isThermalPaper, PAPER_SIZES, type Paper } from '@mirvo/domain/print.ts';
import { html } from './html.ts';
import { htmlPage, pageRule } from './page.ts';

/** Shows whether a printer works, and whether it holds the paper that the device thinks it does. */
export function testPrintPage(paper: Paper, heading: string, line: string): string {
  const roll = isThermalPaper(paper);
  // The margin goes into the page rule and comes off the body's width twice, so both must use the
  // same number: 12 mm on a sheet leaves its width less 24 mm.
  const { marginMm, headingPt, textPt } = roll
    ? { marginMm: 3, headingPt: 14, textPt: 9 }
    : { marginMm: 12, headingPt: 22, textPt: 12 };
  return htmlPage({
    lang: 'en',
    title: heading,
    styles: `
      ${pageRule(paper, marginMm)}
      body { max-width: ${PAPER_SIZES[paper].width - 2 * marginMm}mm; font-size: ${textPt}pt; text-align: center; }
      h1 { margin: 0 0 4mm; font-size: ${headingPt}pt; }
      p { margin: 0 0 2mm; }
      hr { margin: 3mm 0; border: 0; border-top: 1px dashed #000; }`,
    body: html`<h1>${heading}</h1>
      <hr />
      <p>${line}</p>
      <p>${new Date().toLocaleString('en-IN')}</p>
      <hr />`,
  });
}
