import { INDIAN_STATES } from '@mirvo/domain/states.ts';

/** The states, picked by their GST code. */
export const STATE_OPTIONS = INDIAN_STATES.map(({ code, label }) => ({ value: code, label }));
