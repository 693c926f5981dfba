import type { LanguageCode } from '@mirvo/domain/languages.ts';
import type { MessageTemplateKind } from '@mirvo/domain/messageTemplate.ts';
import { bn } from './standardTexts/bn.ts';
import { en } from './standardTexts/en.ts';
import { hi } from './standardTexts/hi.ts';
import { ml } from './standardTexts/ml.ts';
import { ta } from './standardTexts/ta.ts';

export const STANDARD_TEXTS: Record<LanguageCode, Record<MessageTemplateKind, string>> = { en, hi, bn, ta, ml };
