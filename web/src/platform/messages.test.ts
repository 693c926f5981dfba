/*
 * Checks the texts that screens get: plurals, fallback to English, the choice of language,
 * inserted values and error messages. The catalogue is replaced for every language but English by
 * three entries, so a test can tell a translated text from a fallback. The chosen language is
 * shared state, which is put back to English after each test.
 */
import { act, renderHook } from '@testing-library/react';
import { afterEach, expect, test, vi } from 'vitest';
import exchangeErrors from '../../../locales/en/errors_exchange.json';
import repairErrors from '../../../locales/en/errors_repair.json';
import { ApiError } from './apiError.ts';
import {
  adoptLanguage,
  currentLanguage,
  errorMessage,
  errorMessageFrom,
  setLanguage,
  t,
  tList,
  tOr,
  useT,
} from './messages.ts';

// English is real; the other languages are cut down to one plural family, so that everything else must fall back.
vi.mock(import('./catalogue.ts'), async (importOriginal) => {
  const real = await importOriginal();
  const few = new Map([
    ['approvals.pairs_one', 'one'],
    ['approvals.pairs_other', 'other'],
    ['approvals.needed', '$t(common.appName)!'],
  ]);
  return {
    ...real,
    // The same three entries answer for every namespace, which is enough because their keys carry
    // the namespace.
    namespaceTexts: (language: string, name: string) => (language === 'en' ? real.namespaceTexts(language, name) : few),
  };
});

afterEach(() => setLanguage('en'));

// Hindi and Bengali count 0 as singular, while English, Tamil and Malayalam use the plural for it.
test.each([
  ['en', '0 pairs,1 pair,2 pairs'],
  ['hi', 'one,one,other'],
  ['bn', 'one,one,other'],
  ['ta', 'other,one,other'],
  ['ml', 'other,one,other'],
] as const)('counts of 0, 1 and 2 in %s read %s', (language, texts) => {
  setLanguage(language);
  expect([0, 1, 2].map((count) => t('approvals.pairs', { count })).join()).toBe(texts);
});

test('in English, each figure of a sentence has its singular', () => {
  // The sentence holds two counts, and `articles` must find its singular as well as `count`.
  expect(t('stock.find.found', { count: 1, articles: 1 })).toBe('1 pair in 1 article');
  expect(t('stock.find.found', { count: 11, articles: 2 })).toBe('11 pairs in 2 articles');
  expect(t('text.audit.BANK_RECONCILE', { count: 1, date: '1 Jan' })).toBe('1 entry reconciled on 1 Jan');
  expect(t('errors.OLD_MRP_NOT_AVAILABLE', { available: 1, articleNo: 'A1', size: 7 })).toBe(
    'Only 1 old-MRP pair of A1 size 7 is left.',
  );
});

test('a change of language redraws, is remembered, and falls back to English', () => {
  const { result } = renderHook(() => useT()('approvals.needed'));
  act(() => setLanguage('ta'));
  // The "!" shows that the Tamil entry was used, while the name it refers to is missing there and
  // came from English.
  expect(result.current).toBe('Mirvo!');
  expect([localStorage.getItem('mirvo.lang'), document.documentElement.lang]).toEqual(['ta', 'ta']);
  expect(t('auth.welcome')).toBe('Welcome to Mirvo');
  expect(tList('stock.wizard.seasonPresets')).not.toHaveLength(0);
  expect(tOr('staff.roles.NIGHT_GUARD', 'Guard')).toBe('Guard');
  // @ts-expect-error The server may know a role that this client does not.
  expect(t('staff.roles.NIGHT_GUARD')).toBe('Night guard');
  // @ts-expect-error Nor need it know every way of sending.
  expect(t('messages.mode.helpBY_POST')).toBe('By post');
});

test("the shop's language applies only while none was chosen on the device", () => {
  // The reset after the previous test stored "en", which would count as a choice made on the
  // device.
  localStorage.clear();
  adoptLanguage('fr');
  adoptLanguage('hi');
  adoptLanguage('ta');
  // "fr" is passed over without blocking what follows, "hi" is taken, and "ta" then comes too
  // late.
  expect(currentLanguage()).toBe('hi');
});

test('values are inserted as typed', () => {
  // Each piece would change if an inserted value were read again: `$&` as a replacement pattern,
  // the braces as a placeholder, `$t` as a reference.
  const name = '<b>$& {{name}} $t(common.appName)';
  expect(t('auth.pinFor', { name })).toBe(`PIN for ${name}`);
  // @ts-expect-error A key that the catalogue lacks fails the type check.
  expect(t('auth.noSuchKey')).toBe('auth.noSuchKey');
});

// A plain object with a code reads like an ApiError. An unknown code and no error at all share the
// general sentence, and a name in the details is added after the text.
test.each([
  [
    new ApiError('OUTSIDE_LOGIN_HOURS', 403, { from: '09:00', to: '21:00' }),
    'Login is allowed only between 09:00 and 21:00.',
  ],
  [{ code: 'PIN_WRONG' }, 'Wrong PIN.'],
  [new ApiError('DUPLICATE', 409, { name: 'Asha' }), 'This already exists. · Asha'],
  [new ApiError('NEVER_HEARD_OF', 400), 'Something went wrong. Please try again.'],
  [undefined, 'Something went wrong. Please try again.'],
])('the failure %o reads "%s"', (error, text) => {
  expect(errorMessage(error)).toBe(text);
});

test('a code in two error files takes the later text, unless a screen names its file', () => {
  // Compares only the words before the first placeholder, since this error brings no details to
  // fill the rest.
  const opening = (text: string) => text.split('{{')[0];
  const error = new ApiError('PAYMENT_MISMATCH', 400);
  expect(errorMessage(error)).toContain(opening(repairErrors.PAYMENT_MISMATCH));
  expect(errorMessageFrom('errors_exchange', error)).toContain(opening(exchangeErrors.PAYMENT_MISMATCH));
  expect(errorMessageFrom('errors_exchange', { code: 'PIN_WRONG' })).toBe('Wrong PIN.');
});
