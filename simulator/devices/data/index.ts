import { merge } from '../../kit/merge';
import type { DeviceModel } from '../src/model';
import altus45 from './altus-45.json';
import altus55Stuck from './altus-55-stuck.json';
import altus65 from './altus-65.json';
import altus75 from './altus-75.json';
import classic20 from './classic-20.json';
import corda75 from './corda-75.json';
import cordaBase from './corda-base.json';
import corvo385 from './corvo3-85.json';
import corvo3Buds from './corvo3-buds.json';
import nexo370 from './nexo-370.json';
import nexo390 from './nexo-390.json';
import nexo400 from './nexo-400.json';
import nexoDect from './nexo-dect.json';
import piro55 from './piro-55.json';
import piroBuds from './piro-buds.json';
import solva710 from './solva-710.json';
import vidora50 from './vidora-50.json';
import vidora50Unboxed from './vidora-50-unboxed.json';
import vidoraBar from './vidora-bar.json';
import vidoraControl from './vidora-control.json';

/** A file may describe a device as another one with changes. */
type DataFile = Partial<DeviceModel> & { like?: string };

const files = {
  'altus-45': altus45,
  'altus-55-stuck': altus55Stuck,
  'altus-65': altus65,
  'altus-75': altus75,
  'classic-20': classic20,
  'corda-75': corda75,
  'corda-base': cordaBase,
  'corvo3-85': corvo385,
  'corvo3-buds': corvo3Buds,
  'nexo-370': nexo370,
  'nexo-390': nexo390,
  'nexo-400': nexo400,
  'nexo-dect': nexoDect,
  'piro-55': piro55,
  'piro-buds': piroBuds,
  'solva-710': solva710,
  'vidora-50': vidora50,
  'vidora-50-unboxed': vidora50Unboxed,
  'vidora-bar': vidoraBar,
  'vidora-control': vidoraControl,
} as unknown as Record<string, DataFile>;

/** Every device that can be plugged in, by the name of its data file. */
export const models: Record<string, DeviceModel> = Object.fromEntries(
  Object.entries(files).map(([name, { like, ...file }]) => [
    name,
    merge((like ? files[like] : {}) as DeviceModel, file),
  ]),
);

/** What lies on the desk when nobody asks for something else. The dongle brings a headset. */
export const story = ['altus-75', 'nexo-400', 'solva-710', 'vidora-50'];
