/** In the order in which they are shown. */
export const DASHBOARD_ALERT_CODES = [
  'APPROVALS_WAITING',
  'BROKEN_RUNS',
  'LOW_STOCK',
  'SPECIAL_ORDERS_ARRIVED',
  'SIZE_BACK',
  'REPAIR_READY',
  'REPAIR_OVERDUE',
  'WHOLESALE_OVERDUE',
  'APPROVAL_CHALLANS',
  'PURCHASE_ORDERS_DUE',
  'CLAIMS_WITH_SUPPLIER',
  'KIDS_SIZE_CHECK',
  'OLD_MRP',
  'DEAD_STOCK',
] as const;
export type DashboardAlertCode = (typeof DASHBOARD_ALERT_CODES)[number];
