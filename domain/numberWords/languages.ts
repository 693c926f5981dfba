/*
 * Gathers the amount words of twelve languages under their language codes, more than the five in
 * `LANGUAGE_CODES`.
 */
import { ASSAMESE } from './assamese.ts';
import { BENGALI } from './bengali.ts';
import { ENGLISH } from './english.ts';
import { GUJARATI } from './gujarati.ts';
import { HINDI } from './hindi.ts';
import { KANNADA } from './kannada.ts';
import { MALAYALAM } from './malayalam.ts';
import { MARATHI } from './marathi.ts';
import { ODIA } from './odia.ts';
import { PUNJABI } from './punjabi.ts';
import { TAMIL } from './tamil.ts';
import { TELUGU } from './telugu.ts';

/**
 * Left without a type annotation, so that the keys stay known to the compiler; each code in
 * `LANGUAGE_CODES` is among them.
 */
export const AMOUNT_WORDS = {
  en: ENGLISH,
  hi: HINDI,
  bn: BENGALI,
  mr: MARATHI,
  te: TELUGU,
  ta: TAMIL,
  gu: GUJARATI,
  kn: KANNADA,
  or: ODIA,
  ml: MALAYALAM,
  pa: PUNJABI,
  as: ASSAMESE,
};
