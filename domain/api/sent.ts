type WithoutValue<Stored> = { [Name in keyof Stored]-?: null extends Stored[Name] ? Name : never }[keyof Stored];

/**
 * A record as a server's answer may carry it: the members named are null or left out. Unless any are named, they are
 * those that may be without a value.
 */
export type Sent<Stored, Members extends keyof Stored = WithoutValue<Stored>> = Omit<Stored, Members> & {
  [Member in Members]?: Stored[Member] | null;
};
