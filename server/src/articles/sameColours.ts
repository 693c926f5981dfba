import { allDifferent } from '@mirvo/domain/api/fields.ts';
import type { Scope } from '#core/database.ts';
import { articles, variants } from './records.ts';

/** "Red", and "Red 2" the next time. */
function numbering(): (name: string, size?: string) => string {
  const met: string[] = [];
  return (name, size = '') => {
    met.push(`${size} ${name}`);
    const count = met.filter((one) => one === met.at(-1)).length;
    return count > 1 ? `${name} ${count}` : name;
  };
}

/** An article may have been given one colour twice, from two keyboards. The pairs of the second keep a name of their own. */
export function partSameColours(shop: Scope): void {
  for (const { id, colours } of articles.list(shop)) {
    if (allDifferent(colours.map(({ name }) => name))) continue;
    const [colourName, variantColour] = [numbering(), numbering()];
    articles.update(shop, id, { colours: colours.map((colour) => ({ ...colour, name: colourName(colour.name) })) });
    for (const variant of variants.list(shop, { where: { articleId: id } }))
      variants.update(shop, variant.id, { colour: variantColour(variant.colour, variant.size) });
  }
}
