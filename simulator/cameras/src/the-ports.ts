import { join } from 'node:path';
import { Memory, sdkFolder } from '../../kit/memory';
import { story } from '../data';
import { UsbPorts } from './usb-ports';

let ports: UsbPorts | undefined;

/** One set for the process, as there is one computer. What is plugged in is told by the environment: see README.md. */
export function thePorts(): UsbPorts {
  return (ports ??= plugIn());
}

function plugIn(): UsbPorts {
  const { SIMULATED_CAMERAS, SIMULATED_DEVICES, SIMULATED_DEVICES_MEMORY, SIMULATED_DEVICES_PACE } =
    process.env;
  const folder = SIMULATED_DEVICES_MEMORY === 'off' ? undefined : join(sdkFolder(), 'Cameras');
  const ports = new UsbPorts(new Memory(folder), Number(SIMULATED_DEVICES_PACE ?? 1));
  // Whoever chose the devices wants to see nothing else.
  const unasked = SIMULATED_DEVICES === undefined ? story : [];
  const plugged = SIMULATED_CAMERAS?.split(',').filter(Boolean) ?? unasked;
  for (const name of plugged) ports.attach(ports.camera(name));
  return ports;
}

/** Nothing is simulated any more; whoever asks next finds a new set. */
export function clearPorts(): void {
  ports?.dispose();
  ports = undefined;
}
