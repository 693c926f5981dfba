import type { Article, VariantRecord } from '@mirvo/domain/api/articles.ts';
import type { SetRatio } from '@mirvo/domain/api/masters.ts';
import type { WholesaleBillLine } from '@mirvo/domain/api/wholesale/bills.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import type { GridValue } from '#topics/footwear/gridValue.ts';

export interface SetEntryRow {
  key: number;
  colour: string;
  ratioId: string;
  sets: number | null;
}

/** One article while it is being entered on a bill, an order or a challan. */
export interface ArticleEntryBlock extends Pick<
  Article,
  'articleNo' | 'name' | 'sizes' | 'sizeScaleId' | 'setRatioId'
> {
  articleId: string;
  colours: { name: string; hex: string | null }[];
  qty: GridValue;
  sets: SetEntryRow[];
  /** Typed in place of the party's rate. */
  rate: number | null;
}

function newGridLine(article: Article): ArticleEntryBlock {
  const { id: articleId, articleNo, name, sizes, sizeScaleId, setRatioId, colours } = article;
  return { articleId, articleNo, name, sizes, sizeScaleId, setRatioId, colours, qty: {}, sets: [], rate: null };
}

/** An article is listed once. Each scanned pair of it counts; without one, a listed article changes nothing. */
export function withArticle(blocks: ArticleEntryBlock[], article: Article, pair?: VariantRecord): ArticleEntryBlock[] {
  const listed = blocks.findIndex(({ articleId }) => articleId === article.id);
  if (listed >= 0 && !pair) return blocks;
  const block = blocks[listed] ?? newGridLine(article);
  if (!pair) return [...blocks, block];
  const ofColour = block.qty[pair.colour] ?? {};
  const qty = { ...block.qty, [pair.colour]: { ...ofColour, [pair.size]: (ofColour[pair.size] ?? 0) + 1 } };
  return listed >= 0 ? blocks.with(listed, { ...block, qty }) : [...blocks, { ...block, qty }];
}

/** The sets that an article can be sold in, and the one to propose: its own when that fits. */
export function fittingRatios(article: Pick<Article, 'sizes' | 'setRatioId'>, ofItsScale: readonly SetRatio[]) {
  const ratios = ofItsScale.filter((ratio) => ratio.sizes.every((size) => article.sizes.includes(size)));
  return { ratios, usual: ratios.find((ratio) => ratio.id === article.setRatioId) ?? ratios[0] };
}

export const gridLinePairs = ({ colours, qty }: ArticleEntryBlock) =>
  sumOf(colours, ({ name }) => sumOf(Object.values(qty[name] ?? {}), (pairs) => pairs));

export function buildWholesaleLines(blocks: readonly ArticleEntryBlock[]): WholesaleBillLine[] {
  return blocks.flatMap((block) => {
    const article = { articleId: block.articleId, rate: block.rate ?? undefined };
    const grids = block.colours.flatMap(({ name: colour }): WholesaleBillLine[] => {
      const sizes = Object.entries(block.qty[colour] ?? {}).filter(([, pairs]) => pairs > 0);
      return sizes.length > 0 ? [{ type: 'GRID', ...article, colour, sizes: Object.fromEntries(sizes) }] : [];
    });
    const inSets = block.sets.flatMap(({ colour, ratioId, sets }): WholesaleBillLine[] =>
      sets && ratioId ? [{ type: 'SET', ...article, colour, setRatioId: ratioId, sets }] : [],
    );
    return [...grids, ...inSets];
  });
}
