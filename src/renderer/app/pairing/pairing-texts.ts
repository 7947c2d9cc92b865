/** What the controls of a dongle say when the pointer rests on them. */
export const btToolTipText = {
  searchBtn:
    'Search now for any available Bluetooth devices. Ensure the Bluetooth device is switched on, within range and ready to connect. Refer to the device manual if needed.',
  disconnectBtn: 'Disconnect the Morva device from the Bluetooth adapter.',
  connectBtn:
    'Connect the Morva device to the Bluetooth adapter. Ensure the Morva device is switched on and within range.',
  pairBtnInfo:
    'The Morva Nexo 400 can only be paired with one headset at a time. If you pair with a new headset, your current headset will be unpaired.',
  cabledPairInfo:
    'If there are other headsets in the area and there is a risk of accidentally pairing with another headset, we recommend using cabled pairing to establish a wireless connection.',
  autoConnectInfo:
    'When the Morva Bluetooth adapter is plugged into the computer it will attempt to connect with the last connected Bluetooth device. If it cannot connect, it will automatically search for new Bluetooth devices to connect to.',
  secureConnection:
    'This Bluetooth adapter can only be used with the device it came with and cannot be paired with another device.',
};
