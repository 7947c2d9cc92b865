import { type LoggingService } from '../logging/logging.service';
import { type AttachedDevices } from './attached-devices';
import { ask, operationsOf, passOn, tell } from './device-calls';

/** How long a device may take to write its diagnostic log, in milliseconds. */
const DIAGNOSTICS_TIMEOUT = 90_000;

/** What a device tells about itself when something is wrong with it. */
export function diagnosticsOperations(devices: AttachedDevices, logging: Pick<LoggingService, 'error'>) {
  const device = operationsOf(devices, {
    getDeviceSystemLogs: tell('getDiagnosticLogFileAsync', passOn),
    readStreamingStatus: ask('isVideoDeviceStreamingAsync', passOn),
  });

  return {
    getDeviceSystemLogs: device.getDeviceSystemLogs,

    getDeviceStreamingStatus: async (id: string): Promise<boolean> =>
      (await device.readStreamingStatus(id)).videoStreamingStatus,

    /** Resolves when the device has written its diagnostic log. */
    async triggerDeviceDiagnostics(id: string): Promise<void> {
      const target = devices.get(id);
      let end = () => {};
      try {
        await new Promise<void>((resolve, reject) => {
          const timer = setTimeout(() => {
            logging.error('triggerDeviceDiagnostics: Diagnostics report request timed out');
            reject();
          }, DIAGNOSTICS_TIMEOUT);
          const finished = () => resolve();
          end = () => {
            clearTimeout(timer);
            target.off('onDiagLogEvent', finished);
          };
          target.on('onDiagLogEvent', finished);
          target.triggerDiagnosticLogGenerationAsync().catch(reject);
        });
      } finally {
        end();
      }
    },
  };
}
