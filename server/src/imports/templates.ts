import { ARTICLE_IMPORT_LAYOUTS, type ArticleImportLayout, type ImportKindKey } from '@mirvo/domain/imports.ts';
import type { LanguageCode } from '@mirvo/domain/languages.ts';
import type { Sheet, SheetValue } from '#core/spreadsheet.ts';
import { isRequiredField } from './fields.ts';
import type { FileRow } from './files/readWorkbook.ts';
import { ALL_TEXTS, textsIn, type Texts } from './words.ts';

/** By field, or by size, the column's cells in the example rows. */
type Columns = [key: string, ...examples: SheetValue[]][];

function articleColumns({ footwear }: Texts, layout: ArticleImportLayout): Columns {
  const { Black, Brown } = footwear.colourName;
  const both = (key: string, value: SheetValue): Columns[number] =>
    layout === 'articles' ? [key, value] : [key, value, value];
  const stock: Record<ArticleImportLayout, Columns> = {
    articles: [
      ['colours', `${Black}, ${Brown}`],
      ['sizes', '6-10'],
      ['qty', 2],
    ],
    variants: [['colour', Black, Black], ['size', '7', '8'], ['qty', 2, 3], ['barcode']],
    wide: [['colour', Black, Brown], ['5'], ['6', 1], ['7', 2, 1], ['8', 2, 2], ['9', 2, 2], ['10', 1, 1], ['11']],
  };
  return [
    both('articleNo', 'OX-101'),
    both('name', 'Oxford'),
    both('brand', 'Stride'),
    both('category', footwear.cat.FORMAL),
    ...stock[layout],
    both('mrp', 1499),
    both('wsp', 950),
    both('cost', 800),
    both('hsn', '6403'),
    both('gender', footwear.gender.MEN),
    ['season'],
    ['rack'],
  ];
}

const PLACE_COLUMNS: Columns = [['address', '12 Market Road'], ['city', 'Agra'], ['state', 'Uttar Pradesh'], ['gstin']];

const customerColumns = ({ imports }: Texts): Columns => [
  ['name', 'Asha Verma'],
  ['phone', '9000000001'],
  ['altPhone'],
  ...PLACE_COLUMNS,
  ['pan'],
  ['kind', imports.custKind.RETAIL],
  ['creditLimit'],
  ['creditDays'],
  ['udhaar', 1200],
  ['advance'],
  ['asOnDate'],
  ['notes'],
];

const SUPPLIER_COLUMNS: Columns = [
  ['name', 'Stride Agencies'],
  ['phone', '9000000002'],
  ...PLACE_COLUMNS,
  ['creditDays', 45],
  ['payable', 25_000],
  ['asOnDate'],
  ['notes'],
];

const COLUMNS: Record<ImportKindKey, (texts: Texts, layout: ArticleImportLayout) => Columns> = {
  articles: articleColumns,
  customers: customerColumns,
  suppliers: () => SUPPLIER_COLUMNS,
};

function exampleRows(columns: Columns): SheetValue[][] {
  const examples = Math.max(...columns.map((column) => column.length - 1));
  return Array.from({ length: examples }, (_, row) => columns.map((column) => column[row + 1]));
}

/** The headings, over an example to write over. */
export function importTemplate(kind: ImportKindKey, layout: ArticleImportLayout, language: LanguageCode): Sheet {
  const texts = textsIn(language);
  const labels = new Map(Object.entries(texts.imports.fields));
  const columns = COLUMNS[kind](texts, layout);
  return {
    name: texts.imports.kinds[kind],
    columns: columns.map(([key]) => ({ label: (labels.get(key) ?? key) + (isRequiredField(key) ? ' *' : '') })),
    rows: exampleRows(columns),
  };
}

const told = (cells: readonly SheetValue[]) => cells.filter(Boolean).join('\n');
const EXAMPLES = new Set(
  ALL_TEXTS.flatMap((texts) =>
    Object.values(COLUMNS).flatMap((columnsIn) =>
      ARTICLE_IMPORT_LAYOUTS.flatMap((layout) => exampleRows(columnsIn(texts, layout)).map(told)),
    ),
  ),
);

/** Whether nobody has written over it. */
export const isExample = ({ cells }: FileRow): boolean => EXAMPLES.has(told(cells));
