/**
 * Makes Workspace a plain alias of string, so any string passes for one.
 */
export type Workspace = string;
