type WithoutValue<Stored> = { [Name in keyof Stored]-?: null extends Stored[Name] ? Name : never }[keyof Stored];

/** A stored record as a server's answer may carry it: what has no value is null or left out. */
export type Sent<Stored> = Omit<Stored, WithoutValue<Stored>> & Partial<Pick<Stored, WithoutValue<Stored>>>;
