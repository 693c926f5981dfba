/**
 * Holds the codes for the state of a message and for the kinds of reminders and broadcasts, with
 * union types drawn from the arrays.
 */
export const MESSAGE_STATUSES = ['PENDING', 'SENT', 'MOCK_SENT', 'SHARE_LINK', 'SHARED', 'SKIPPED', 'FAILED'] as const;
export type MessageStatus = (typeof MESSAGE_STATUSES)[number];

/**
 * A kind added here needs its own entry in `REMINDER_SWITCHES`, which is not typed by this list.
 */
export const REMINDER_KINDS = ['UDHAAR_DUE', 'BIRTHDAY'] as const;
export type ReminderKind = (typeof REMINDER_KINDS)[number];

/** The member of the reminder settings that switches each kind on. */
export const REMINDER_SWITCHES = { UDHAAR_DUE: 'udhaar', BIRTHDAY: 'birthday' } as const;

export const BROADCAST_OCCASIONS = [
  'SCHOOL_OPENING',
  'MONSOON',
  'PUJA',
  'DIWALI',
  'EID',
  'WINTER',
  'WEDDING_SEASON',
  'NEW_YEAR',
  'CLEARANCE_SALE',
  'OTHER',
] as const;

/**
 * Built by spreading, so a new occasion becomes a broadcast kind, and part of `BroadcastKind`, at
 * once.
 */
export const BROADCAST_KINDS = ['NEW_ARRIVAL', ...BROADCAST_OCCASIONS] as const;
export type BroadcastKind = (typeof BROADCAST_KINDS)[number];

export const BOUGHT_WITHIN_DAYS = [30, 90, 180, 365] as const;
