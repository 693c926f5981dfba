export type Workspace = string;
