import { closeSync, fsyncSync, mkdirSync, openSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

// Everything here is synchronous on purpose: two requests to one store can then never interleave.

/**
 * Replaces a file so that a crash or a power cut at any step leaves the old or the new one, whole. The parts are written
 * one after the other: to join many megabytes first would take longer than writing them.
 */
export function replaceFile(path: string, ...parts: (string | Buffer)[]): void {
  mkdirSync(dirname(path), { recursive: true });
  const draft = `${path}.tmp`;
  try {
    const file = openSync(draft, 'w', 0o600);
    try {
      for (const part of parts) writeFileSync(file, part);
      fsyncSync(file);
    } finally {
      closeSync(file);
    }
    renameSync(draft, path);
  } catch (error) {
    // Left half-written on a full disk, it would take the last room from the shop's server.
    rmSync(draft, { force: true });
    throw error;
  }
}

/**
 * The members of the JSON object in a file. Only a missing file is empty: a read error is thrown, and a file
 * that does not parse is kept under another name, because it may hold bills that were never sent.
 */
export function readMembers(path: string): [string, unknown][] {
  let text: string;
  try {
    text = readFileSync(path, 'utf8');
  } catch (error) {
    if (error instanceof Error && 'code' in error && error.code === 'ENOENT') return [];
    throw error;
  }
  const members = parseMembers(text);
  if (!members) renameSync(path, `${path}.damaged-${Date.now()}`);
  return members ?? [];
}

function parseMembers(text: string): [string, unknown][] | null {
  try {
    const value: unknown = JSON.parse(text);
    return typeof value === 'object' && value !== null && !Array.isArray(value) ? Object.entries(value) : null;
  } catch {
    return null;
  }
}
