/** In the tab's storage a half-made bill survives a reload and the idle lock, and ends with the window. */
export const DRAFT_KEY = 'mirvo.bill.draft';
