/*
 * Prints bytes on a Windows printer by running a PowerShell script that compiles a small C# class
 * over `winspool.drv`. The bytes wait in a temporary file, which the script reads and sends as one
 * document, and which is removed once the script has ended. Inside the script a failed spooler
 * call throws, PowerShell then exits with an error, and that error becomes a failed outcome.
 */
import { execFile } from 'node:child_process';
import { randomUUID } from 'node:crypto';
import { join } from 'node:path';
import type { PrintOutcome } from '@mirvo/domain/bridge.ts';
import { withTempFile } from './tempFile.ts';

// The printer's name and the file reach this script only through its environment, never through its text.
const SCRIPT = `
$ErrorActionPreference = 'Stop'
Add-Type -TypeDefinition @'
using System;
using System.ComponentModel;
using System.Runtime.InteropServices;

public static class MirvoRaw {
  [StructLayout(LayoutKind.Sequential, CharSet = CharSet.Unicode)]
  struct Document { public string Name; public string OutputFile; public string DataType; }

  [DllImport("winspool.drv", CharSet = CharSet.Unicode, SetLastError = true)]
  static extern bool OpenPrinter(string name, out IntPtr printer, IntPtr defaults);
  [DllImport("winspool.drv", CharSet = CharSet.Unicode, SetLastError = true)]
  static extern int StartDocPrinter(IntPtr printer, int level, ref Document document);
  [DllImport("winspool.drv", SetLastError = true)] static extern bool StartPagePrinter(IntPtr printer);
  [DllImport("winspool.drv", SetLastError = true)]
  static extern bool WritePrinter(IntPtr printer, byte[] bytes, int count, out int written);
  [DllImport("winspool.drv", SetLastError = true)] static extern bool EndPagePrinter(IntPtr printer);
  [DllImport("winspool.drv", SetLastError = true)] static extern bool EndDocPrinter(IntPtr printer);
  [DllImport("winspool.drv", SetLastError = true)] static extern bool ClosePrinter(IntPtr printer);

  static void Check(bool ok, string call) {
    if (!ok) throw new Exception(call + " failed: " + new Win32Exception(Marshal.GetLastWin32Error()).Message);
  }

  public static void Send(string name, byte[] bytes) {
    IntPtr printer;
    bool closed;
    Check(OpenPrinter(name, out printer, IntPtr.Zero), "OpenPrinter");
    try {
      Document document = new Document { Name = "Mirvo tags", OutputFile = null, DataType = "RAW" };
      Check(StartDocPrinter(printer, 1, ref document) != 0, "StartDocPrinter");
      Check(StartPagePrinter(printer), "StartPagePrinter");
      int written;
      Check(WritePrinter(printer, bytes, bytes.Length, out written), "WritePrinter");
      if (written != bytes.Length) throw new Exception("WritePrinter took " + written + " of " + bytes.Length + " bytes");
      Check(EndPagePrinter(printer), "EndPagePrinter");
      Check(EndDocPrinter(printer), "EndDocPrinter");
    } finally {
      closed = ClosePrinter(printer);
    }
    Check(closed, "ClosePrinter");
  }
}
'@
[MirvoRaw]::Send($env:MIRVO_PRINTER, [IO.File]::ReadAllBytes($env:MIRVO_FILE))
`;

/**
 * `-NoProfile` keeps a user's own startup scripts out of the job, and `-NonInteractive` makes a
 * prompt fail where it would otherwise wait for an answer.
 */
const POWERSHELL_ARGUMENTS = ['-NoProfile', '-NonInteractive', '-ExecutionPolicy', 'Bypass', '-Command', SCRIPT];

/** Hands the bytes to the Windows spooler as one RAW job. */
export function sendToSpooler(printer: string, bytes: Buffer, tempFolder: string): Promise<PrintOutcome> {
  // A fresh UUID for each job keeps two prints at the same moment from sharing a file.
  const path = join(tempFolder, `mirvo-raw-${randomUUID()}.bin`);
  // `env` replaces the child's whole environment, so the current one is spread in first; otherwise
  // the script would start with these two variables alone.
  const env = { ...process.env, MIRVO_PRINTER: printer, MIRVO_FILE: path };
  // A function and not a started promise, because `withTempFile` has to write the file before the
  // script reads it.
  const run = () =>
    new Promise<PrintOutcome>((resolve) => {
      // Resolves on failure too. After 30 seconds the child is killed, which also arrives here as
      // `error`; when stderr is empty, the text comes from `error.message`, cut to 300 characters
      // like the rest.
      execFile(
        'powershell.exe',
        POWERSHELL_ARGUMENTS,
        { env, windowsHide: true, timeout: 30_000 },
        (error, _, stderr) =>
          resolve(error ? { ok: false, error: (stderr || error.message).slice(0, 300) } : { ok: true }),
      );
    });
  // A failing script becomes an outcome, but a temporary file that cannot be written rejects the
  // promise.
  return withTempFile(path, bytes, run);
}
