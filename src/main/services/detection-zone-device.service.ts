const notAttached = async (deviceId: string): Promise<never> => {
  throw new Error(`Device type not found for deviceId ${deviceId}`);
};

/** Room boundaries of the attached cameras, of which there are none. */
export class DetectionZoneDeviceService {
  getRoomBoundaryDefaultTemplate = notAttached;
  setRoomBoundaryDefaultTemplate = notAttached;
  resetRoomBoundary = notAttached;
}
