/*
 * Offers the sample data's status, adding and clearing to the owner alone; the handlers do the
 * checking.
 */
import { get, post } from '#core/route.ts';
import { clearSample } from './clear.ts';
import { sampleStatus, seedSample } from './seed.ts';

get('/demo/status', { right: 'owner' }, ({ shop }) => sampleStatus(shop));
post('/demo/seed', { right: 'owner' }, ({ shop }) => seedSample(shop));
post('/demo/clear', { right: 'owner' }, ({ shop }) => clearSample(shop));
