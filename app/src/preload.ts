import { BRIDGE_NAME, createBridge } from './bridge.ts';
import { electronTransport, exposeToPage } from './electron.ts';

exposeToPage(BRIDGE_NAME, createBridge(electronTransport, process.platform, process.env.npm_package_version));
