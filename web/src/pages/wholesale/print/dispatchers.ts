/*
 * One function for each wholesale paper, each with the same steps: gather the print options, build
 * the HTML, and pass it to printDocument with the paper size. They differ in where the shop and
 * the language come from. Some documents carry both, while others need the caller to pass the
 * shop.
 */
import type { Shop } from '@mirvo/domain/api/shop.ts';
import type { WholesaleCarton } from '@mirvo/domain/api/wholesale/cartons.ts';
import type { ChallanView, OrderView, PickList } from '@mirvo/domain/api/wholesale/documents.ts';
import type { AgentStatement } from '@mirvo/domain/api/wholesale/money.ts';
import type { PartyStatement } from '@mirvo/domain/api/wholesale/parties.ts';
import { billPrintLanguage } from '@mirvo/domain/print.ts';
import { printDocument } from '#topics/print/printService.ts';
import { buildCartonLabelsHtml } from '#topics/print/wholesale/cartonLabelsHtml.ts';
import { buildChallanHtml, buildPickListHtml, buildSalesOrderHtml } from '#topics/print/wholesale/documentsHtml.ts';
import { buildWholesaleInvoiceHtml } from '#topics/print/wholesale/invoiceHtml.ts';
import { wholesalePrintOptions, type WholesalePaper } from '#topics/print/wholesale/printKit.ts';
import { buildAgentStatementHtml, buildPartyStatementHtml } from '#topics/print/wholesale/statementsHtml.ts';
import { wholesaleApi } from '../api.ts';

/**
 * Takes an id and not a loaded document, so the print view is fetched at each call and holds the
 * bill as the server has it then. If the fetch fails the promise rejects before anything is
 * printed.
 */
export async function printWholesaleBill(id: string, paper: WholesalePaper): Promise<void> {
  const view = await wholesaleApi.billPrintView(id);
  const options = wholesalePrintOptions(view.shop, paper, view.settings.invoiceLanguage);
  return printDocument(buildWholesaleInvoiceHtml(view, options), { paper });
}

/**
 * The view brings its own shop and language, so the caller passes nothing but the paper.
 */
export const printChallan = (view: ChallanView, paper: WholesalePaper) =>
  printDocument(buildChallanHtml(view, wholesalePrintOptions(view.shop, paper, view.language)), { paper });

/**
 * The shop comes from the caller, and no language is given, so wholesalePrintOptions settles it.
 */
export const printSalesOrder = (view: OrderView, shop: Shop, paper: WholesalePaper) =>
  printDocument(buildSalesOrderHtml(view, wholesalePrintOptions(shop, paper)), { paper });

/**
 * As with the sales order, the shop is passed in and the language is left to the options.
 */
export const printPickList = (list: PickList, shop: Shop, paper: WholesalePaper) =>
  printDocument(buildPickListHtml(list, wholesalePrintOptions(shop, paper)), { paper });

/**
 * The statement carries its own shop and language, as a challan does.
 */
export function printPartyStatement(statement: PartyStatement, paper: WholesalePaper): Promise<void> {
  const options = wholesalePrintOptions(statement.shop, paper, statement.language);
  return printDocument(buildPartyStatementHtml(statement, options), { paper });
}

/**
 * Unlike the party's statement, this one needs the shop from the caller and names no language.
 */
export const printAgentStatement = (statement: AgentStatement, shop: Shop, paper: WholesalePaper) =>
  printDocument(buildAgentStatementHtml(statement, wholesalePrintOptions(shop, paper)), { paper });

/** Labels go to the bill printer, and bring their own page size. */
export const printCartonLabels = (cartons: readonly WholesaleCarton[], { name, settings }: Shop) =>
  printDocument(buildCartonLabelsHtml(cartons, name, billPrintLanguage(settings.invoiceLanguage)), { paper: 'A4' });
