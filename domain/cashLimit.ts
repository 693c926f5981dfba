/** Section 269ST of the Income-tax Act: nobody may take two lakh rupees in cash from one person in a day. */
export const CASH_LIMIT = 2_00_000_00;
