/*
 * Tests the printer form through its rendered controls: once submitted by a button outside it,
 * once printing a test page through a stubbed desktop bridge. Both then read the device's printer
 * settings back, since what is stored matters as much as what is shown.
 */
import { QueryClient, QueryClientProvider } from '@tanstack/react-query';
import { cleanup, fireEvent, render, screen } from '@testing-library/react';
import type { ReactNode } from 'react';
import { afterEach, expect, it, vi } from 'vitest';
import { currentShopQuery } from '#platform/shop.ts';
import { useToastStore } from '#platform/toast.ts';
import { billPaper, loadPrinterSettings, savePrinterSettings } from '#topics/print/printerSettings.ts';
import { PrinterSettingsSection } from './PrinterSettingsSection.tsx';

// Without removing the stubbed bridge, a later test would still run as if on the desktop.
afterEach(() => {
  cleanup();
  vi.unstubAllGlobals();
});

function show(section: ReactNode) {
  const queries = new QueryClient();
  // Keeps the shop query from fetching. The section then has no shop, so its test page is headed
  // with the app's name.
  queries.setQueryDefaults(currentShopQuery.queryKey, { enabled: false });
  render(<QueryClientProvider client={queries}>{section}</QueryClientProvider>);
}

it('follows the paper that the shop chooses later, where Next was pressed and nothing chosen', () => {
  const onNext = vi.fn();
  show(<PrinterSettingsSection formId="printers" onNext={onNext} />);
  // It stands outside the form and is tied to it only by the `form` attribute, which is what makes
  // the section treat the submit as Next.
  render(<button form="printers">Next</button>);
  fireEvent.click(screen.getByRole('button', { name: 'Next' }));
  expect(onNext).toHaveBeenCalled();
  expect(billPaper({ invoiceTemplate: 'THERMAL80' })).toBe('THERMAL80');
});

it('tests the receipt printer just chosen on the desktop, and keeps a printer that is not there today', async () => {
  const printHtml = vi.fn(async () => ({ ok: false }));
  vi.stubGlobal('mirvoDesktop', { printHtml, listPrinters: async () => [{ name: 'Roll', isDefault: true }] });
  savePrinterSettings({ ...loadPrinterSettings(), invoicePaper: 'THERMAL58', invoicePrinter: 'Unplugged', copies: 3 });
  show(<PrinterSettingsSection />);

  // 'Unplugged' is stored but not among the listed printers, so the select shows the default. The
  // last assertion checks that showing this did not overwrite the stored name.
  expect(screen.getByRole('combobox', { name: /^Bill printer/ }).textContent).toBe('System default printer');
  const testButton = screen.getByRole('button', { name: 'Print test page' });
  fireEvent.mouseDown(screen.getByRole('combobox', { name: /^Thermal receipt printer/ }));
  fireEvent.click(await screen.findByRole('option', { name: 'Roll (default)' }));
  fireEvent.click(testButton);

  await vi.waitFor(() => expect(useToastStore.getState().toast?.message).toMatch(/^Printing failed/));
  // The width of 58 comes from the stored THERMAL58. One copy is expected although 3 are stored,
  // because a test print passes its own count.
  expect(printHtml).toHaveBeenCalledWith(expect.stringContaining('<h1>Mirvo</h1>'), {
    printer: 'Roll',
    silent: true,
    pageWidthMm: 58,
    copies: 1,
  });
  expect(loadPrinterSettings()).toMatchObject({ invoicePrinter: 'Unplugged', receiptPrinter: 'Roll' });
});
