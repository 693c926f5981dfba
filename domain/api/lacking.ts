/** An answer as a server may send it: with these members missing or null. */
export type Lacking<Answer, Members extends keyof Answer> = Omit<Answer, Members> & {
  [Member in Members]?: Answer[Member] | null;
};
