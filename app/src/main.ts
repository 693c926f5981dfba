import { dirname } from 'node:path';
import { electronHost } from './electron.ts';
import { startShell } from './shell.ts';

// The bundled script runs from `dist`, beside `renderer` and `build`.
void startShell(electronHost(), { appFolder: dirname(__dirname), devUrl: process.env.MIRVO_DEV_URL });
