import { writeFile } from 'node:fs/promises';
import { gzipSync } from 'node:zlib';
import type { SimulatedDevice } from '../device';
import { Refusal } from '../refusal';
import { enumAPIReturnCode } from '../vocabulary';

const COLLECTING_MS = 2500;

/** An entry of the device's own log; the raw data are hexadecimal numbers with blanks between them. */
export interface DevLogRecord {
  'Raw data': string;
}

const logging = new WeakSet<SimulatedDevice>();

export const logCalls = {
  isDevLogEnabledAsync: (device: SimulatedDevice) => logging.has(device),

  enableDevLogAsync: (device: SimulatedDevice, enable: boolean): void => {
    if (!device.has('Logging')) throw new Refusal(enumAPIReturnCode.Not_Supported);
    logging[enable ? 'add' : 'delete'](device);
  },

  /** The event "onDiagLogEvent" tells that the log is ready. */
  triggerDiagnosticLogGenerationAsync: (device: SimulatedDevice): void => {
    device.part('network'); // Only devices with a system of their own keep such a log.
    device.clock.later(COLLECTING_MS, () => device.raise('onDiagLogEvent'));
  },

  getDiagnosticLogFileAsync: async (device: SimulatedDevice, file: string): Promise<void> => {
    device.part('network');
    const { deviceName, ESN } = device.model;
    const text = `${new Date().toISOString()} ${deviceName} ${ESN} firmware ${device.state.firmware.version}\n`;
    await writeFile(file, gzipSync(tarOf('system.log', text))).catch(() => {
      throw new Refusal(enumAPIReturnCode.FileWrite_Fail);
    });
  },
};

/** Called when the user moves the microphone arm, for one. */
export function writeDevLog(device: SimulatedDevice, rawData: string): void {
  if (logging.has(device)) device.raise('onDevLogEvent', { 'Raw data': rawData });
}

/** An archive of one small file. */
function tarOf(name: string, text: string): Buffer {
  const content = Buffer.from(text);
  const octal = (value: number, digits: number) => `${value.toString(8).padStart(digits, '0')}\0`;
  const header = Buffer.alloc(512);
  header.write(name, 0);
  header.write(octal(0o644, 7) + octal(0, 7) + octal(0, 7) + octal(content.length, 11), 100);
  header.write(`${octal(Math.floor(Date.now() / 1000), 11)}        0`, 136);
  header.write('ustar\x0000', 257);
  const checksum = header.reduce((sum, byte) => sum + byte, 0);
  header.write(`${checksum.toString(8).padStart(6, '0')}\0 `, 148);
  return Buffer.concat([header, content], 512 + Math.ceil(content.length / 512) * 512 + 1024);
}
