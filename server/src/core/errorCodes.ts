/** The codes that the client has a text for. */
export type ErrorCode = keyof (typeof import('../../../locales/en/errors.json') &
  typeof import('../../../locales/en/errors_admin.json') &
  typeof import('../../../locales/en/errors_billing.json') &
  typeof import('../../../locales/en/errors_claims.json') &
  typeof import('../../../locales/en/errors_crm.json') &
  typeof import('../../../locales/en/errors_exchange.json') &
  typeof import('../../../locales/en/errors_fixup.json') &
  typeof import('../../../locales/en/errors_imports.json') &
  typeof import('../../../locales/en/errors_incentives.json') &
  typeof import('../../../locales/en/errors_masters.json') &
  typeof import('../../../locales/en/errors_messages.json') &
  typeof import('../../../locales/en/errors_money.json') &
  typeof import('../../../locales/en/errors_offers.json') &
  typeof import('../../../locales/en/errors_offline.json') &
  typeof import('../../../locales/en/errors_production.json') &
  typeof import('../../../locales/en/errors_purchases.json') &
  typeof import('../../../locales/en/errors_repair.json') &
  typeof import('../../../locales/en/errors_reports.json') &
  typeof import('../../../locales/en/errors_stock.json') &
  typeof import('../../../locales/en/errors_stockops.json') &
  typeof import('../../../locales/en/errors_wholesale.json'));
