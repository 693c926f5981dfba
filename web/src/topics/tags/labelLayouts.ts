/** The sizes that can be chosen, with the labels across a roll. An id is also the key of its text. */
export const LABEL_LAYOUTS = [
  { id: '50x25_1', size: '50x25', up: 1 },
  { id: '50x25_2', size: '50x25', up: 2 },
  { id: '38x25_1', size: '38x25', up: 1 },
  { id: '38x25_2', size: '38x25', up: 2 },
  { id: '100x50_1', size: '100x50', up: 1 },
  { id: 'A4_65_1', size: 'A4_65', up: 1 },
  { id: 'A4_40_1', size: 'A4_40', up: 1 },
] as const;
