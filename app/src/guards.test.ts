import { expect, test } from 'vitest';
import { isCustomerDisplay, isHarmless, isOwnPage, isOwnSender } from './guards.ts';

const PACKAGED = 'file:///C:/Program%20Files/Mirvo/renderer/index.html';
const DEVELOPMENT = 'http://localhost:5173';

test.each([
  [`${PACKAGED}#/billing/new`, PACKAGED, true],
  ['file:///D:/mirvo/renderer/index.html', 'file:///d:/mirvo/renderer/index.html', true],
  ['file:///C:/Users/shop/Downloads/bill.html', PACKAGED, false],
  ['file://elsewhere/C:/Program%20Files/Mirvo/renderer/index.html', PACKAGED, false],
  [`${PACKAGED}.html`, PACKAGED, false],
  ['http://localhost:5173/#/stock', DEVELOPMENT, true],
  ['http://localhost:51730/', DEVELOPMENT, false],
  ['http://localhost:5173@example.com/', DEVELOPMENT, false],
  [PACKAGED, DEVELOPMENT, false],
  ['', PACKAGED, false],
])('%s is the page %s: %s', (url, page, own) => {
  expect(isOwnPage(url, page)).toBe(own);
});

test.each([
  [`${PACKAGED}#/billing/display`, true],
  [`${PACKAGED}#/billing/new`, false],
  ['https://example.com/#/billing/display', false],
])('%s may open in a window of its own: %s', (url, allowed) => {
  expect(isCustomerDisplay(url, PACKAGED)).toBe(allowed);
});

const sender = { windowId: 1, isTopFrame: true, url: PACKAGED };

test('only the top frame of the main window is heard', () => {
  expect(isOwnSender(sender, 1, PACKAGED)).toBe(true);
  expect(isOwnSender({ ...sender, isTopFrame: false }, 1, PACKAGED)).toBe(false);
  expect(isOwnSender(sender, 2, PACKAGED)).toBe(false);
  expect(isOwnSender({ ...sender, windowId: undefined }, undefined, PACKAGED)).toBe(false);
});

test.each([
  ['media', ['video'], true],
  ['media', ['video', 'audio'], false],
  ['notifications', [], true],
  ['geolocation', [], false],
])('%s %j is granted: %s', (permission, mediaTypes, granted) => {
  expect(isHarmless({ sender, permission, mediaTypes })).toBe(granted);
});
