/*
 * Lists what would make a return wrong or incomplete: the shop's own GSTIN, then the party and the
 * HSN codes of the period's taxed documents. These come sorted by date, so an article is reported
 * on the earliest document that shows its fault.
 */
import type { GstProblem } from '@mirvo/domain/api/gst.ts';
import type { DateRange } from '@mirvo/domain/dates.ts';
import { isValidGstin } from '@mirvo/domain/identifiers.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { stateName } from './gstr1.ts';
import { taxedDocuments, type OutwardDocument } from './outward.ts';

function partyProblem({ gstin, placeOfSupply, customerId }: OutwardDocument): GstProblem | undefined {
  const customer = { customerId: customerId ?? undefined };
  // The order matters: the state check below needs a place of supply, and one fault is told per
  // document.
  if (!placeOfSupply) return { code: 'POS_MISSING' };
  if (gstin && !isValidGstin(gstin)) return { code: 'GSTIN_INVALID', ...customer };
  // A GSTIN begins with its state code, so one from 27 does not fit a supply to 29.
  if (gstin && !gstin.startsWith(placeOfSupply))
    return { code: 'GSTIN_STATE_MISMATCH', detail: stateName(placeOfSupply), ...customer };
  return undefined;
}

export function gstProblems(shop: ShopContext, period: DateRange): GstProblem[] {
  const problems: GstProblem[] = isValidGstin(shop.profile.gstin ?? '') ? [] : [{ code: 'SHOP_GSTIN_INVALID' }];
  // An article is mended once, however many bills it is on.
  const told = new Set<string>();
  for (const paper of taxedDocuments(shop, period)) {
    const on = { number: paper.number, date: paper.date, invoiceId: paper.invoiceId ?? undefined };
    const ofParty = partyProblem(paper);
    if (ofParty) problems.push({ ...ofParty, ...on });
    for (const { hsn, articleId, articleNo } of paper.items) {
      // A missing code has length 0. With 4 digits asked for, 6403 passes and 64 is too short.
      // Repair work has no article to mend, so it is skipped.
      if (!articleId || told.has(articleId) || (hsn?.length ?? 0) >= shop.settings.hsnDigits) continue;
      told.add(articleId);
      problems.push({ code: hsn ? 'HSN_TOO_SHORT' : 'MISSING_HSN', detail: articleNo, articleId, ...on });
    }
  }
  return problems;
}
