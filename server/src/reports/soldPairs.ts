/*
 * Gathers the pairs sold and returned in a period and adds them up, for reports that group them in
 * their own ways. `soldPairs` joins each line to its article and its bill or credit note and drops
 * what the filters exclude. `salesFigures` then sets returns against sales by the `returned` flag,
 * and `articleGroup` gives the key and name to group by.
 */
import type { DateRange } from '@mirvo/domain/dates.ts';
import { articles, type StoredArticle } from '#articles/records.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { staffMembers } from '#core/shopRecords.ts';
import { brands, categories } from '#masters/records.ts';
import { billsOf, creditNotesOf, discountOnLine, returnedLinesOf, soldLinesOf, sumField } from '#sales/figures.ts';
import { invoices } from '#sales/records.ts';
import type { ReportRequest } from './report.ts';

export const ARTICLE_FILTERS = ['brandId', 'categoryId', 'gender', 'supplierId'] as const;
export const BILL_FILTERS = ['locationId', 'series', 'kind'] as const;
export const SALE_FILTERS = ['from', ...ARTICLE_FILTERS, 'salesmanId', ...BILL_FILTERS] as const;

/** Whether the record holds what each of these filters asks for, where one was set. */
export function passes<Key extends keyof ReportRequest>(
  request: ReportRequest,
  keys: readonly Key[],
  record: Partial<Record<Key, unknown>>,
): boolean {
  // A filter that is not set lets everything through. One that is set also drops records that lack
  // the field, such as an article without a brand when a brand is asked for.
  return keys.every((key) => request[key] === undefined || request[key] === record[key]);
}

export interface NamedArticle extends StoredArticle {
  brand: string | undefined;
  category: string | undefined;
}

/** The articles that the request's filters let through, by id. */
export function chosenArticles(shop: ShopContext, request: ReportRequest): Map<string, NamedArticle> {
  const [allBrands, allCategories] = [brands.byId(shop), categories.byId(shop)];
  const chosen = articles.list(shop).filter((article) => passes(request, ARTICLE_FILTERS, article));
  return new Map(
    chosen.map((article) => [
      article.id,
      {
        ...article,
        brand: allBrands.get(article.brandId ?? '')?.name,
        category: allCategories.get(article.categoryId ?? '')?.name,
      },
    ]),
  );
}

/** The lines of a period's bills and credit notes that pass the filters. A return counts on its own day, against its bill's counter. */
export function soldPairs(shop: ShopContext, request: ReportRequest, period: DateRange = request.period) {
  const chosen = chosenArticles(shop, request);
  const bills = new Map(billsOf(shop, period).map((bill) => [bill.id, bill]));
  const notes = new Map(
    creditNotesOf(shop, period).map((note) => {
      // The bill is looked up in all invoices and not in `bills`, since it may be older than the
      // period. A note whose bill is not found, or has no kind, counts as RETAIL.
      const { series, kind = 'RETAIL' } = invoices.find(shop, note.invoiceId) ?? {};
      return [note.id, { ...note, series, kind }];
    }),
  );
  const staff = staffMembers.byId(shop);
  return [
    ...soldLinesOf(shop, period).map((line) => {
      const paper = bills.get(line.invoiceId);
      // A line whose bill is not among the period's gets 0 here and is dropped below.
      return { line, returned: false, discount: paper ? discountOnLine(paper, line).discount : 0, paper };
    }),
    ...returnedLinesOf(shop, period).map((line) => ({
      line,
      returned: true,
      discount: 0,
      paper: notes.get(line.creditNoteId),
    })),
  ].flatMap(({ line, paper, ...more }) => {
    const article = chosen.get(line.articleId);
    // The article filters have been applied already, as `chosen` lacks the articles they exclude.
    if (!article || !paper || !passes(request, BILL_FILTERS, paper) || !passes(request, ['salesmanId'], line))
      return [];
    // The present name comes first, so a renamed salesman has one name throughout; the name on the
    // line serves where no staff record is found.
    const salesmanName = staff.get(line.salesmanId ?? '')?.name ?? line.salesmanName;
    return { ...line, ...more, salesmanName, article, paper };
  });
}

export type SoldPair = ReturnType<typeof soldPairs>[number];

/** Values are before tax, as profit is. */
export function salesFigures(lines: readonly SoldPair[]) {
  const [sold, back] = [lines.filter((line) => !line.returned), lines.filter((line) => line.returned)];
  // Sold less returned: 8000 sold and 1000 returned give 7000 net, and with a net cost of 4200 the
  // profit is 2800.
  const net = (field: 'qty' | 'taxable' | 'cost' | 'total') => sumField(sold, field) - sumField(back, field);
  // Counts different bills among the sold lines, so two pairs on one bill count once and a return
  // adds none.
  return {
    bills: new Set(sold.map(({ paper }) => paper.id)).size,
    pairs: sumField(sold, 'qty'),
    retPairs: sumField(back, 'qty'),
    netPairs: net('qty'),
    value: sumField(sold, 'taxable'),
    discount: sumField(sold, 'discount'),
    retValue: sumField(back, 'taxable'),
    netValue: net('taxable'),
    total: net('total'),
    cost: net('cost'),
    profit: net('taxable') - net('cost'),
  };
}

/** The ways to group anything that belongs to an article: the key that tells groups apart, and the fields that name one. */
export function articleGroup(
  groupBy: string,
  article: NamedArticle,
): { key: unknown; name: string | undefined; articleNo?: string; articleId?: string } {
  // Goes by id, so two brands of the same name stay apart. Articles without a brand share an empty
  // key and have no name.
  if (groupBy === 'brand') return { key: article.brandId, name: article.brand };
  if (groupBy === 'category') return { key: article.categoryId, name: article.category };
  return { key: article.id, name: article.name, articleNo: article.articleNo, articleId: article.id };
}
