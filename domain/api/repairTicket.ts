/** The ticket that a customer takes home for a pair left for repair. Money is in paise. */
export interface RepairTicket {
  number: string;
  /** At most 16 characters: the bars of a longer text run together on a 58 mm roll. */
  barcode?: string | null;
  date: string;
  promisedDate?: string | null;
  customer: { name?: string | null; phone?: string | null };
  pair: {
    pairType?: string | null;
    brand?: string | null;
    colour?: string | null;
    size?: string | null;
    conditionNotes?: string | null;
  };
  /** The customer's claim that a warranty repair belongs to. */
  claimNo?: string | null;
  assignedName?: string | null;
  services: { code?: string | null; name: string; charge: number }[];
  underWarranty: boolean;
  estimateTotal?: number | null;
  total: number;
  advance: number;
  balance: number;
  /** INCLUSIVE when the charges include GST. */
  taxMode: string;
  gstRateBp: number;
  sac?: string | null;
  notes?: string | null;
}
