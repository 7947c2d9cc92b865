import type { DeviceModel } from '../src/model';
import altus65 from './altus-65.json';

/** Every device that can be plugged in, by the name of its data file. */
export const models = { 'altus-65': altus65 } as unknown as Record<string, DeviceModel>;

/** What lies on the desk when nobody asks for something else. */
export const story = ['altus-65'];
