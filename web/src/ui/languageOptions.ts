/*
 * Turns the known languages into choices, picked by code.
 */
import { LANGUAGES } from '@mirvo/domain/languages.ts';

export const LANGUAGE_OPTIONS = LANGUAGES.map(({ code, label }) => ({ value: code, label }));
