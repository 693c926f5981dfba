/**
 * Makes Workspace another name for string, with no checking of its own.
 */
export type Workspace = string;
