// The English files give the keys their type. Only their shapes are used here; the texts load in catalogue.ts.

interface ErrorFiles {
  /**
   * `typeof import` takes only the type of the JSON, so nothing here loads a text at run time. The
   * property name is what a screen passes to pick one file, and the file's own keys are the error
   * codes.
   */
  errors: typeof import('../../../locales/en/errors.json');
  errors_admin: typeof import('../../../locales/en/errors_admin.json');
  errors_billing: typeof import('../../../locales/en/errors_billing.json');
  errors_claims: typeof import('../../../locales/en/errors_claims.json');
  errors_crm: typeof import('../../../locales/en/errors_crm.json');
  errors_exchange: typeof import('../../../locales/en/errors_exchange.json');
  errors_fixup: typeof import('../../../locales/en/errors_fixup.json');
  errors_imports: typeof import('../../../locales/en/errors_imports.json');
  errors_incentives: typeof import('../../../locales/en/errors_incentives.json');
  errors_masters: typeof import('../../../locales/en/errors_masters.json');
  errors_messages: typeof import('../../../locales/en/errors_messages.json');
  errors_money: typeof import('../../../locales/en/errors_money.json');
  errors_offers: typeof import('../../../locales/en/errors_offers.json');
  errors_offline: typeof import('../../../locales/en/errors_offline.json');
  errors_production: typeof import('../../../locales/en/errors_production.json');
  errors_purchases: typeof import('../../../locales/en/errors_purchases.json');
  errors_repair: typeof import('../../../locales/en/errors_repair.json');
  errors_reports: typeof import('../../../locales/en/errors_reports.json');
  errors_stock: typeof import('../../../locales/en/errors_stock.json');
  errors_stockops: typeof import('../../../locales/en/errors_stockops.json');
  errors_ui: typeof import('../../../locales/en/errors_ui.json');
  errors_wholesale: typeof import('../../../locales/en/errors_wholesale.json');
}

/**
 * A property's name becomes the first part of its keys: `welcome` in auth.json is asked for as
 * `auth.welcome`. A file that is not listed here adds nothing to MessageKey, so its keys fail the
 * type check. The error files stay apart because their keys start with `errors.` whichever file
 * they are in.
 */
interface Namespaces {
  approvals: typeof import('../../../locales/en/approvals.json');
  audit: typeof import('../../../locales/en/audit.json');
  auth: typeof import('../../../locales/en/auth.json');
  backup: typeof import('../../../locales/en/backup.json');
  billing: typeof import('../../../locales/en/billing.json');
  claims: typeof import('../../../locales/en/claims.json');
  common: typeof import('../../../locales/en/common.json');
  crm: typeof import('../../../locales/en/crm.json');
  customers: typeof import('../../../locales/en/customers.json');
  dashboard: typeof import('../../../locales/en/dashboard.json');
  dayclose: typeof import('../../../locales/en/dayclose.json');
  devices: typeof import('../../../locales/en/devices.json');
  exchange: typeof import('../../../locales/en/exchange.json');
  footwear: typeof import('../../../locales/en/footwear.json');
  help: typeof import('../../../locales/en/help.json');
  imports: typeof import('../../../locales/en/imports.json');
  incentives: typeof import('../../../locales/en/incentives.json');
  masters: typeof import('../../../locales/en/masters.json');
  messages: typeof import('../../../locales/en/messages.json');
  money: typeof import('../../../locales/en/money.json');
  nav: typeof import('../../../locales/en/nav.json');
  offers: typeof import('../../../locales/en/offers.json');
  offline: typeof import('../../../locales/en/offline.json');
  printers: typeof import('../../../locales/en/printers.json');
  production: typeof import('../../../locales/en/production.json');
  purchases: typeof import('../../../locales/en/purchases.json');
  repair: typeof import('../../../locales/en/repair.json');
  reports: typeof import('../../../locales/en/reports.json');
  scan: typeof import('../../../locales/en/scan.json');
  searchPage: typeof import('../../../locales/en/searchPage.json');
  settings: typeof import('../../../locales/en/settings.json');
  setup: typeof import('../../../locales/en/setup.json');
  setupWizard: typeof import('../../../locales/en/setupWizard.json');
  staff: typeof import('../../../locales/en/staff.json');
  stock: typeof import('../../../locales/en/stock.json');
  stockops: typeof import('../../../locales/en/stockops.json');
  text: typeof import('../../../locales/en/text.json');
  wholesale: typeof import('../../../locales/en/wholesale.json');
}

/** The dotted paths of a tree that end in a `Leaf`. */
type Paths<Tree, Leaf, Prefix extends string = ''> = {
  /**
   * A name whose value is a Leaf gives its full path; a text or list of the other kind gives
   * never, which drops out of the union; anything else is a branch and is walked with a longer
   * prefix. With string[] as the Leaf, `stock.wizard.seasonPresets` is kept, and with string it is
   * dropped. Without the middle case the walk would go on into the members of strings and arrays,
   * such as `length`.
   */
  [Name in keyof Tree & string]: Tree[Name] extends Leaf
    ? `${Prefix}${Name}`
    : Tree[Name] extends string | string[]
      ? never
      : Paths<Tree[Name], Leaf, `${Prefix}${Name}.`>;
}[keyof Tree & string];

/**
 * Works on each key of a union by itself: `approvals.pairs_one` and `approvals.pairs_other` both
 * become `approvals.pairs`, the key a caller uses together with a count. Other keys pass
 * unchanged.
 */
type WithoutPlural<Key> = Key extends `${infer Family}_${'one' | 'other'}` ? Family : Key;
/**
 * Takes the codes file by file and then joins them. `keyof` on the union of all files would leave
 * only the codes that they have in common.
 */
type ErrorCode = { [File in ErrorFile]: keyof ErrorFiles[File] & string }[ErrorFile];

export type ErrorFile = keyof ErrorFiles;
/**
 * An error key does not say which file its code is from, so a code found in two files is one key
 * here. Plural endings are taken off the namespace keys only, not off the codes.
 */
export type MessageKey = WithoutPlural<Paths<Namespaces, string>> | `errors.${ErrorCode}`;
/**
 * Paths that end in a list of texts, which the namespace part of MessageKey leaves out.
 */
export type MessageListKey = Paths<Namespaces, string[]>;
