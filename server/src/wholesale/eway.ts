/*
 * Turns saved bills into the JSON that the e-way bill portal takes in bulk, and lists for each
 * bill the fields that are still empty. Each id is read with getBill, mapped by portalBill and
 * then checked by missingFrom, which looks at the mapped values and not at the bill. Gaps are
 * reported and do not stop the export, but a single cancelled bill refuses all of it.
 */
import type { EwayExport } from '@mirvo/domain/api/wholesale/bills.ts';
import { sumOf } from '@mirvo/domain/gst.ts';
import { refusal } from '#core/refusal.ts';
import type { ShopContext } from '#core/shopContext.ts';
import { getBill, type Bill } from './billViews.ts';

// The bulk-upload file of the e-way bill portal: its field names, amounts in rupees and dates as dd/mm/yyyy.

const FILE_VERSION = '1.0.0621';

const rupees = (paise: number) => paise / 100;
/**
 * 2024-03-05 becomes 05/03/2024, and a missing date an empty string.
 */
const portalDate = (date: string | null | undefined) => date?.split('-').reverse().join('/') ?? '';

/**
 * Absent details become an empty string or 0, and a pincode that is no number becomes NaN. All of
 * these are falsy, which is what missingFrom goes by.
 */
function portalBill({ profile }: ShopContext, { invoice, hsn, transport }: Bill) {
  const { customer, interState } = invoice;
  const fromState = Number(profile.stateCode);
  const toState = Number(invoice.placeOfSupply);
  // One item for each HSN row. A rateBp of 500 is 5%: within a state it is split into 2.5 CGST and
  // 2.5 SGST, between states it is 5 IGST.
  const itemList = hsn.map((row, index) => ({
    itemNo: index + 1,
    hsnCode: Number(row.hsn),
    quantity: row.qty,
    qtyUnit: row.qty > 0 ? 'PRS' : 'OTH',
    taxableAmount: rupees(row.taxable),
    cgstRate: interState ? 0 : row.rateBp / 200,
    sgstRate: interState ? 0 : row.rateBp / 200,
    igstRate: interState ? row.rateBp / 100 : 0,
    cessRate: 0,
  }));
  // Summed in paise and turned into rupees only at the end. What the total holds beyond taxable
  // value and tax goes into OthValue, which is negative when the total was rounded down.
  const taxable = sumOf(hsn, (row) => row.taxable);
  return {
    userGstin: profile.gstin ?? '',
    supplyType: 'O',
    subSupplyType: 1,
    docType: invoice.taxMode === 'GST' ? 'INV' : 'BIL',
    docNo: invoice.number,
    docDate: portalDate(invoice.date),
    transType: 1,
    fromGstin: profile.gstin ?? '',
    fromTrdName: profile.legalName || profile.name,
    fromAddr1: profile.address ?? '',
    fromPlace: profile.city ?? '',
    fromPincode: Number(profile.pincode),
    fromStateCode: fromState,
    actualFromStateCode: fromState,
    // The portal's word for a buyer without a GSTIN.
    toGstin: customer?.gstin ?? 'URP',
    toTrdName: customer?.name ?? '',
    toAddr1: customer?.address ?? '',
    toPlace: transport?.destination || (customer?.city ?? ''),
    toPincode: Number(transport?.pincode ?? 0),
    toStateCode: toState,
    actualToStateCode: toState,
    totalValue: rupees(taxable),
    cgstValue: rupees(invoice.cgst),
    sgstValue: rupees(invoice.sgst),
    igstValue: rupees(invoice.igst),
    cessValue: 0,
    OthValue: rupees(invoice.total - taxable - invoice.gst),
    totInvValue: rupees(invoice.total),
    transMode: 1,
    transDistance: transport?.distanceKm ?? 0,
    transporterName: transport?.transporter ?? '',
    transporterId: transport?.transporterId ?? '',
    transDocNo: transport?.lrNo ?? '',
    transDocDate: portalDate(transport?.lrDate),
    vehicleNo: transport?.vehicleNo?.replace(/[\s-]/g, '') ?? '',
    vehicleType: 'R',
    mainHsnCode: itemList.toSorted((a, b) => b.taxableAmount - a.taxableAmount)[0]?.hsnCode ?? 0,
    itemList,
  };
}

/**
 * Names the fields that are empty, zero or NaN. A distance of 0 counts as missing, and one item
 * without an HSN code is enough to report hsnCode.
 */
function missingFrom(bill: ReturnType<typeof portalBill>): string[] {
  const given = {
    fromGstin: bill.fromGstin,
    fromPincode: bill.fromPincode,
    toPincode: bill.toPincode,
    transDistance: bill.transDistance,
    // A registered transporter enters the vehicle itself.
    vehicleNo: bill.vehicleNo || bill.transporterId,
    hsnCode: bill.itemList.every((item) => item.hsnCode),
  };
  return Object.entries(given).flatMap(([field, value]) => (value ? [] : field));
}

export function ewayExport(shop: ShopContext, ids: readonly string[]): EwayExport {
  const billLists = ids.map((id) => {
    const bill = getBill(shop, id);
    if (bill.invoice.status !== 'ACTIVE') throw refusal('ALREADY_CANCELLED');
    return portalBill(shop, bill);
  });
  // A single bill gives the file its number, with slashes turned into dashes as they would read as
  // folders: WS/12 gives eway-WS-12.json. For several bills, or none, the day is used.
  const name = (billLists.length === 1 && billLists[0]?.docNo.replaceAll('/', '-')) || shop.today;
  return {
    json: { version: FILE_VERSION, billLists },
    fileName: `eway-${name}.json`,
    bills: billLists.map((bill) => ({ number: bill.docNo, missing: missingFrom(bill) })),
  };
}
