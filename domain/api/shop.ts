/*
 * Defines a shop's profile and settings, with the limits that a save must meet. The small helpers
 * at the top are reused by the settings schema, which `partial()` turns into the save request; the
 * profile is treated the same way. `Shop` joins both into the complete record, whereas
 * `ShopAnswer` allows for a server that sends less. Creating a shop takes a few profile fields
 * plus its language and business lines.
 */
import { z } from 'zod';
import { MAX_GST_BP } from '../gst.ts';
import { LANGUAGE_CODES } from '../languages.ts';
import { PAPERS } from '../print.ts';
import { BUSINESS_LINES, GST_MODES, LABEL_SIZE_CODES, TALLY_LEDGER_KEYS, WHATSAPP_MODES } from '../shopSettings.ts';
import { allDifferent, basisPoints, id, isoDate, paise, requiredText, storedFile } from './fields.ts';

const days = z.int().min(0).max(3650);
const points = z.int().min(0).max(100_000);
const gstRate = z.int().min(0).max(MAX_GST_BP);
/**
 * Null is allowed but absence is not, until a schema is made partial. Text of spaces alone is
 * trimmed to an empty string and passes.
 */
const text = (max: number) => z.string().trim().max(max).nullable();
/**
 * Strictly rising: the first value is compared with -1, so 0 may open the list. `[0, 30, 60]`
 * passes, `[0, 30, 30]` fails because 30 is not above 30, and an empty list passes.
 */
const rising = (values: number[]) => values.every((value, index) => value > (values[index - 1] ?? -1));
const namedRow = z.object({ code: requiredText(40), name: requiredText(40) });
/**
 * Codes and names are tested apart, so two rows with different codes but the same name are
 * refused.
 */
const distinctRows = (rows: { code: string; name: string }[]) =>
  allDifferent(rows.map((row) => row.code)) && allDifferent(rows.map((row) => row.name));

/**
 * A record keyed by an enum needs all its keys in Zod, so each line is sent as true or false, and
 * at least one must be true.
 */
const shopLines = z.record(z.enum(BUSINESS_LINES), z.boolean()).refine((lines) => Object.values(lines).includes(true));
export type ShopLines = z.infer<typeof shopLines>;

const bankAccount = z.object({
  id,
  name: requiredText(60),
  accountLast4: z
    .string()
    .regex(/^\d{4}$/)
    .optional(),
  upiId: z.string().trim().max(80).optional(),
});
export type BankAccount = z.infer<typeof bankAccount>;

/**
 * Rules that span several values sit on the member concerned, not on the whole object, so they
 * still run after `partial()`. For `ageBuckets`, `[90, 180, 365]` passes and `[90, 90, 365]`
 * fails. Loyalty that is switched off may keep a redeem value of 0; switching it on demands one
 * above 0 and an earn rate of at most 10,000 paise. Stages and expense heads need at least one
 * entry, while the markdown ladder and repair services may be empty.
 */
const shopSettings = z.object({
  language: z.enum(LANGUAGE_CODES),
  lines: shopLines,

  gstMode: z.enum(GST_MODES),
  retailPriceInclusive: z.boolean(),
  footwearGstRules: z
    .array(z.object({ from: isoDate, thresholdPaise: paise.min(1), lowBp: gstRate, highBp: gstRate }))
    .min(1)
    .max(50)
    .refine((rules) => allDifferent(rules.map((rule) => rule.from))),
  roundingStepRupees: z.literal([0, 1, 10]),
  panThresholdPaise: paise,
  hsnDigits: z.literal([4, 6]),

  invoiceTemplate: z.enum(PAPERS),
  invoiceLanguage: z.enum(LANGUAGE_CODES),
  invoiceTerms: text(600),
  exchangePolicyText: text(300),
  upiId: text(80),
  bankAccounts: z.array(bankAccount).max(20),
  whatsappMode: z.enum(WHATSAPP_MODES),

  exchangeDays: days.max(365),
  refundAllowed: z.boolean(),
  warrantyDays: days,

  lowStockQty: z.int().min(0).max(999),
  ageBuckets: z.tuple([days.min(1), days, days]).refine(rising),
  allowNegativeStock: z.boolean(),
  priceFloor: z.boolean(),
  defaultMarginBp: basisPoints,
  costJumpAlertBp: basisPoints,
  secondsDiscountBp: basisPoints,
  markdownLadder: z
    .array(z.object({ days, percentBp: basisPoints }))
    .max(20)
    .refine((steps) => rising(steps.map((step) => step.days))),
  markdownBrokenExtraBp: basisPoints,

  label: z.object({
    size: z.enum(LABEL_SIZE_CODES),
    up: z.literal([1, 2]),
    showMrp: z.boolean(),
    showShop: z.boolean(),
    showColour: z.boolean(),
    priceCode: z.boolean(),
  }),
  priceCodeWord: z
    .string()
    .regex(/^[A-Z]{10}$/)
    .refine((word) => allDifferent(word.split('')))
    .nullable(),

  loyalty: z
    .object({
      enabled: z.boolean(),
      earnPaisePer100: paise,
      redeemPaisePerPoint: paise,
      minRedeemPoints: points,
      expiryDays: days,
      referralPoints: points,
    })
    .refine((loyalty) => !loyalty.enabled || (loyalty.redeemPaisePerPoint > 0 && loyalty.earnPaisePer100 <= 10_000)),
  kidsReminderMonths: z.int().min(1).max(24),
  wholesale: z.object({ creditDays: days.max(365), ewayThresholdPaise: paise, showLastRate: z.boolean() }),
  productionStages: z
    .array(namedRow.extend({ ratePaise: paise }))
    .min(1)
    .max(30)
    .refine(distinctRows),
  repairServices: z
    .array(namedRow.extend({ chargePaise: paise }))
    .max(60)
    .refine(distinctRows),
  repairUnclaimedDays: days,
  expenseHeads: z.array(requiredText(40)).min(1).max(60).refine(allDifferent),
  tallyLedgers: z.record(z.enum(TALLY_LEDGER_KEYS), requiredText(100)),
  autoLockMinutes: z.int().min(0).max(600),
  driveBackup: z.boolean(),
});
export type ShopSettings = z.infer<typeof shopSettings>;

/** Keys that are left out stay as they are. */
export const saveSettingsRequest = shopSettings.partial();
/**
 * Only the top level is optional: a `label` or `loyalty` that is sent must be complete, so
 * changing one member means sending the whole object.
 */
export type SaveSettingsRequest = z.infer<typeof saveSettingsRequest>;

/**
 * May be empty. Bills made offline have their prefix checked by this same rule, so narrowing it
 * also affects which of those are accepted.
 */
export const invoicePrefix = z.string().regex(/^[A-Z0-9]{0,6}$/);

/**
 * GSTIN, PAN and state code are tested for shape alone and are not compared with one another here.
 */
const shopProfile = z.object({
  name: requiredText(160),
  legalName: text(160),
  gstin: z
    .string()
    .regex(/^\d{2}[A-Z]{5}\d{4}[A-Z][1-9A-Z]Z[0-9A-Z]$/)
    .nullable(),
  pan: z
    .string()
    .regex(/^[A-Z]{5}\d{4}[A-Z]$/)
    .nullable(),
  address: text(300),
  city: text(80),
  state: text(60),
  stateCode: z
    .string()
    .regex(/^\d{2}$/)
    .nullable(),
  pincode: z
    .string()
    .regex(/^\d{6}$/)
    .nullable(),
  phone: text(15),
  email: text(120),
  invoicePrefix,
  logoFile: storedFile.nullable(),
  setupStep: z.int().min(0).max(99),
});

export const saveShopRequest = shopProfile.partial();
export type SaveShopRequest = z.infer<typeof saveShopRequest>;

export interface Shop extends z.infer<typeof shopProfile> {
  id: string;
  /** What a new device types to join the shop. */
  code: string;
  createdAt: string;
  /** The books are closed up to and including this day. */
  lastDayClosed: string | null;
  /** The ids that it had on servers which were lost. */
  formerIds?: string[];
  settings: ShopSettings;
}

/** The shop as a server may send it. */
export type ShopAnswer = Pick<Shop, 'id' | 'name' | 'code' | 'createdAt'> & {
  /**
   * All members become optional here, but the intersection above keeps id, name, code and creation
   * date required. Settings may be missing as a whole, singly, or in part within an object such as
   * `label`, so a reader needs fallbacks before using this as a `Shop`.
   */
  [Member in keyof Shop]?: Member extends 'settings'
    ? { [Key in keyof ShopSettings]?: Partial<ShopSettings[Key]> | null } | null
    : Shop[Member] | null;
};

/**
 * Phone, state, state code and GSTIN may be null but must be present, because `pick` keeps them
 * nullable, not optional.
 */
export const createShopRequest = shopProfile
  .pick({ name: true, phone: true, state: true, stateCode: true, gstin: true })
  .extend({ language: z.enum(LANGUAGE_CODES), lines: shopLines });
export type CreateShopRequest = z.infer<typeof createShopRequest>;
