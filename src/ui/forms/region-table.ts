import { library } from 'shell';
import type { Regions } from './regions';

/** Loads the country's provinces, cities and districts when somebody chooses one. */
export const regionTable = async (): Promise<Regions> =>
  (await library<typeof import('../../libraries/regions')>('regions')).regions;
