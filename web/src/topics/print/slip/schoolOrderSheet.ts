/*
 * Lays out an A4 sheet of the pairs to order for one school, and prints it. schoolOrderSheetHtml
 * composes the heading, the school's details, one block per article, a grand total and signature
 * lines; printSchoolOrderSheet passes the result on to printing. The withCosts flag travels down
 * to each block, so rates and values are shown or hidden across the whole sheet. Quantities and
 * sums arrive finished in the sheet and are not added up here.
 */
import type { SchoolOrderSheet } from '@mirvo/domain/api/schools.ts';
import type { PrintLanguage } from '@mirvo/domain/print.ts';
import { joinTexts, printRupees } from '../format.ts';
import { block, bold, labelled, prefixed, type Content } from '../html.ts';
import { labelsIn, type Labels, type LabelTable } from '../labels.ts';
import { printDocument } from '../printService.ts';
import { gridTable } from '../table.ts';
import { sizeCellLabel } from './groupsTable.ts';
import {
  slipDocument,
  slipKeyValueTable,
  slipShopHeader,
  slipSignatures,
  slipTotals,
  type SlipShop,
} from './slipKit.ts';
import { formatSlipDate, SLIP_LABELS } from './slipLabels.ts';

/**
 * The type of label in lineBlock is derived from these keys, so a caption missing here is a
 * compile error there.
 */
const SCHOOL_ORDER_SHEET_TEXTS = {
  ...SLIP_LABELS,
  title: ['SCHOOL SHOE ORDER SHEET', 'स्कूल शूज़ ऑर्डर शीट', 'স্কুল শু অর্ডার শিট', 'பள்ளி ஷூ ஆர்டர் பட்டியல்', 'സ്കൂൾ ഷൂ ഓർഡർ ഷീറ്റ്'],
  school: ['School', 'स्कूल', 'স্কুল', 'பள்ளி', 'സ്കൂൾ'],
  season: ['Season', 'सीज़न', 'সিজন', 'சீசன்', 'സീസൺ'],
  contact: ['Contact', 'संपर्क', 'যোগাযোগ', 'தொடர்பு', 'ബന്ധപ്പെടാൻ'],
  toOrder: [
    'Pairs to order',
    'मँगानी हैं (जोड़ी)',
    'অর্ডার দিতে হবে (জোড়া)',
    'ஆர்டர் செய்ய வேண்டியவை (ஜோடி)',
    'ഓർഡർ ചെയ്യേണ്ടത് (ജോഡി)',
  ],
  none: [
    'Nothing is short — stock covers every booking.',
    'कुछ कम नहीं है — स्टॉक से सारी बुकिंग पूरी हो जाएगी।',
    'কিছু কম নেই — স্টক থেকেই সব বুকিং মিটবে।',
    'குறைவு இல்லை — இருப்பிலேயே எல்லா முன்பதிவும் நிறைவேறும்.',
    'കുറവൊന്നുമില്ല — സ്റ്റോക്കിൽ നിന്ന് എല്ലാ ബുക്കിങ്ങും തീർക്കാം.',
  ],
  rate: ['Rate', 'रेट', 'রেট', 'விலை', 'നിരക്ക്'],
} satisfies LabelTable;

/**
 * With fixed layout the first column takes 24% and the last 12%, leaving 64% for the sizes to
 * share evenly: eight sizes get 8% each.
 */
const STYLES = `
  .shoe { margin-top: 12px; }
  .shoe .grid { table-layout: fixed; }
  .shoe th:first-child { width: 24%; }
  .shoe th:last-child { width: 12%; }`;

type OrderLine = SchoolOrderSheet['lines'][number];

/**
 * Each article gets a table of its own with a single row, because its sizes become the columns and
 * may differ from those of the next article. The cells therefore read from the enclosing line and
 * ignore the row passed to them. The money note needs both withCosts and a value; a value of 0
 * still prints, null does not.
 */
function lineBlock(line: OrderLine, label: Labels<keyof typeof SCHOOL_ORDER_SHEET_TEXTS>, withCosts: boolean): Content {
  return block('shoe keep', [
    bold(`${line.articleNo} ${line.name} ${line.colour}`),
    prefixed(' — ', labelled(label('supplier'), line.supplierName)),
    gridTable<OrderLine>({
      rows: [line],
      columns: [
        { head: label('size'), cell: () => label('toOrder') },
        ...line.sizes.map(({ size, qty }) => ({ head: sizeCellLabel(size), className: 'c b', cell: () => qty })),
        { head: label('total'), className: 'r b', cell: () => line.pairs },
      ],
    }),
    withCosts &&
      line.value != null &&
      block('note r', `${label('rate')} ${printRupees(line.cost)} · ${label('value')} ${printRupees(line.value)}`),
  ]);
}

export function schoolOrderSheetHtml(
  sheet: SchoolOrderSheet,
  shop: SlipShop,
  lang: PrintLanguage,
  withCosts: boolean,
): string {
  const label = labelsIn(SCHOOL_ORDER_SHEET_TEXTS, lang);
  const { school, lines } = sheet;
  // Without costs only the pairs remain, such as '40 Pairs'; with costs the sheet's value follows
  // after the dot.
  const total = joinTexts(
    ' · ',
    `${sheet.pairs} ${label('pairs')}`,
    withCosts && sheet.value != null && printRupees(sheet.value),
  );
  // With no lines there are no article blocks, and the note that nothing is short stands where the
  // total would be.
  const body = [
    slipShopHeader(shop, label('gstin')),
    block('title', label('title')),
    slipKeyValueTable([
      [label('school'), school.name],
      [label('contact'), joinTexts(' · ', school.contactName, school.phone)],
      [label('season'), sheet.season],
      [label('date'), formatSlipDate(sheet.date, lang)],
    ]),
    lines.map((line) => lineBlock(line, label, withCosts)),
    lines.length > 0 ? slipTotals([[label('total'), total, 'b']]) : block('note', label('none')),
    slipSignatures(label('supplier'), label('forShop')),
  ];
  return slipDocument('A4', lang, `${label('title')} ${school.name}`, body, STYLES);
}

/**
 * Parameters ties the arguments to schoolOrderSheetHtml, so a change to its signature carries
 * over. The paper has to match the 'A4' given to slipDocument.
 */
export const printSchoolOrderSheet = (...sheet: Parameters<typeof schoolOrderSheetHtml>) =>
  printDocument(schoolOrderSheetHtml(...sheet), { paper: 'A4' });
