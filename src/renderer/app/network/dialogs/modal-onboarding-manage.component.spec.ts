/*
 * Drives the network dialog of a camera's settings from opening to outcome, with faked timers and
 * a bridge whose answers each test can set. The helper open builds the component and hands back
 * the means to click, type and let time pass. Two mutable objects, switches and status, are what
 * the camera reports: a test changes them midway and the component finds the new values at its
 * next request. The tests cover a Wi-Fi network that is joined, Wi-Fi attempts that fail and can
 * be repeated, and a cable that counts as connected only with an address.
 */
import { signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { EventsDescriptor, EventsDescriptorDevice, NetworkAuthenticationEvents } from '@shared/events';
import {
  type SerializedDevice,
  customSettingGuids,
  deviceSettingGuids,
  enumWLANConnectionStatus,
  enumWLANProtocol,
} from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { OpenSettings } from '../../devices/settings/dialogs/setting-dialogs';
import { ModalOnboardingManageComponent } from './modal-onboarding-manage.component';

const { ETHERNET_CONNECTION, ONDRIX_MANAGEMENT, WLAN_CONNECTION } = deviceSettingGuids;
/**
 * These three hold the names of bridge channels, used as keys for the answers and to look up what
 * was sent.
 */
const { ConnectWLANToNetworkFromScan, SetUpCertificateAuthentication, StartWLANScan } =
  NetworkAuthenticationEvents;
const camera = { deviceId: '1', deviceName: 'Vidora' } as SerializedDevice;
/**
 * The same object is pushed as a scan result and expected back in the connect request, so the test
 * notices if a field is lost on the way.
 */
const office = {
  SSID: 'Office',
  BSSID: 7,
  frequency: 5745,
  signalStrength: -50,
  protocols: [[enumWLANProtocol.WPA2_PERSONAL, false]] as [enumWLANProtocol, boolean][],
  suffix: '',
  isNetworkSecure: true,
};
/**
 * A promise that stays pending, for a camera that never answers; only a time limit can end such a
 * request.
 */
const silent = () => new Promise(() => undefined);

describe('The network of a camera, in its settings', () => {
  async function open(dialog: 'Ethernet' | 'Wlan', answers: Record<string, (...args: never[]) => unknown>) {
    // Only these timers are faked; everything else, such as promises, goes on by itself.
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date'] });
    // ONDRIX_MANAGEMENT is left out, so its currValue is undefined and the component reads it as
    // off.
    const switches: Record<string, number> = { [ETHERNET_CONNECTION]: 1, [WLAN_CONNECTION]: 0 };
    const status = {
      connectionStatus: dialog === 'Ethernet',
      interfaceEnabled: dialog === 'Ethernet',
      ipAddress: '0.0.0.0',
      macAddress: '50:C2:75:9A:01:01',
    };
    // The test's own answers are spread last, so they replace a default on the same channel.
    const bridge = installBridge({
      [EventsDescriptorDevice.GetDeviceSettingDetails]: ({ settingId }: { settingId: string }) => ({
        guid: settingId,
        currValue: switches[settingId],
      }),
      // A copy is given out, so a later change to status reaches the component only through
      // another request.
      [NetworkAuthenticationEvents.GetNetworkStatusAsync]: () => ({ ...status }),
      [NetworkAuthenticationEvents.GetNetworkSupportedAuthentication]: () => ({ credentials: true }),
      [SetUpCertificateAuthentication]: () => true,
      ...answers,
    });
    // The component reads dialog once, while it is built, so the signal has to hold the right kind
    // before createComponent.
    const settings = {
      device: signal(camera),
      dialog: signal(dialog),
      deviceHas: vi.fn(),
      addSaved: vi.fn(),
      removeSaved: vi.fn(),
      closeDialog: vi.fn(),
    };
    TestBed.configureTestingModule({
      providers: [provideRouter([]), { provide: OpenSettings, useValue: settings }],
    });
    const fixture = TestBed.createComponent(ModalOnboardingManageComponent);
    // Lets the time pass in three parts with a change detection after each: after(5000) advances
    // 5000, 10 and 10 milliseconds. A single step would miss what is scheduled only once the first
    // change has been drawn.
    const after = async (milliseconds: number) => {
      // What has changed is drawn, and the dialog that comes of it opens.
      for (const wait of [milliseconds, 10, 10]) {
        await vi.advanceTimersByTimeAsync(wait);
        TestBed.tick();
      }
    };
    fixture.autoDetectChanges();
    await after(5000);
    const shown = () => document.querySelector('[role=dialog]')?.textContent ?? '';
    // Compares the beginning of the trimmed text, so a button with more text after its name is
    // found too. The first match wins.
    const button = (text: string) =>
      [...document.querySelectorAll<HTMLButtonElement>('[role=dialog] button')].find(({ textContent }) =>
        textContent.trim().startsWith(text),
      )!;
    const press = async (text: string) => {
      button(text).click();
      await after(10);
    };
    // Needs Office in the list already. The first Connect leads to the password and the second
    // sends it.
    const joinOffice = async () => {
      await press('Office');
      await press('Connect');
      const password = document.querySelector<HTMLInputElement>('[role=dialog] input')!;
      password.value = 'welcome-in';
      // Setting value from code fires no event, so the form would not learn of the password
      // without this one.
      password.dispatchEvent(new Event('input'));
      await after(10);
      await press('Connect');
    };
    return { bridge, settings, switches, status, after, shown, button, press, joinOffice };
  }

  beforeEach(() => {
    Element.prototype.scrollTo ??= () => undefined; // the tests' browser draws nothing
  });

  afterEach(() => {
    // The component is destroyed while the timers are still faked, so timers it clears on its way
    // out are the ones it set.
    TestBed.resetTestingModule();
    vi.useRealTimers();
  });

  it('joins the network that was picked, as this camera has reported it, and keeps the settings in step', async () => {
    const { bridge, settings, switches, after, shown, joinOffice } = await open('Wlan', {
      [ConnectWLANToNetworkFromScan]: () => {
        // The camera changes its switches while it connects, which the component can find out only
        // by reading them again.
        Object.assign(switches, {
          [ETHERNET_CONNECTION]: 0,
          [WLAN_CONNECTION]: 1,
          [ONDRIX_MANAGEMENT]: 1,
        });
        return true;
      },
    });
    expect(bridge.sentOn(StartWLANScan)).toHaveLength(1);
    await after(15_000); // no list: the camera has refused
    expect(bridge.sentOn(StartWLANScan)).toHaveLength(2);
    expect(shown()).toContain('No networks available');

    // This result carries the id of another device and must not reach the list of camera 1.
    bridge.push(EventsDescriptor.OnWLANScanResultEvent, [{ ...office, SSID: 'Elsewhere' }], '2');
    bridge.push(EventsDescriptor.OnWLANScanResultEvent, [office], '1');
    await after(10);
    expect(shown()).toContain('Office');
    expect(shown()).not.toContain('Elsewhere');
    await joinOffice();
    await after(5000);

    expect(bridge.sentOn(ConnectWLANToNetworkFromScan)).toMatchObject([[{ deviceId: '1', network: office }]]);
    expect(shown()).toContain('Connection successful');
    // The order is that of the code: onAttempted adds the first entry, then tellSettings goes
    // through Wi-Fi and Ethernet. Remote management has changed as well but has no name, so it is
    // missing here.
    expect(settings.addSaved.mock.calls.flat()).toEqual([
      'Network settings',
      'Network type (Wi-Fi)',
      'Network type (Ethernet) - Disabled',
    ]);
    expect(settings.deviceHas).toHaveBeenLastCalledWith([
      { guid: WLAN_CONNECTION, currValue: 1 },
      { guid: ETHERNET_CONNECTION, currValue: 0 },
      { guid: ONDRIX_MANAGEMENT, currValue: 1 },
      { guid: customSettingGuids.SETTING_CUSTOM_SELECTED_NETWORK_CONFIGURATION_DROPDOWN, currValue: 2 },
    ]);
  });

  it.each([
    ['never answers', silent, 'Connection failed. Please try again.'],
    ['refuses the password', () => false, 'Verify your password'],
  ])('can be tried again with a camera that %s', async (_what, connect, text) => {
    const { bridge, after, shown, button, joinOffice } = await open('Wlan', {
      [ConnectWLANToNetworkFromScan]: () => {
        const { CONNECTED, INVALID_PSK, NETWORK_NOT_FOUND } = enumWLANConnectionStatus;
        // The refusal comes first and CONNECTED after it; the message must still be the one about
        // the password.
        if (connect !== silent) {
          bridge.push(EventsDescriptor.OnWLANConnectionStatusEvent, INVALID_PSK, '1');
          bridge.push(EventsDescriptor.OnWLANConnectionStatusEvent, CONNECTED, '1'); // with its former network
        }
        // A status of another device, pushed in both cases, must not change the outcome for this
        // one.
        bridge.push(EventsDescriptor.OnWLANConnectionStatusEvent, NETWORK_NOT_FOUND, '2');
        return connect();
      },
    });
    bridge.push(EventsDescriptor.OnWLANScanResultEvent, [office], '1');
    await after(10);
    await joinOffice();
    // Long enough for the attempt to be given up even where the request stays pending; Connect
    // must then be usable again.
    await after(60_000);
    expect(shown()).toContain(text);
    expect(button('Connect').disabled).toBe(false);
  });

  it('takes a cable for a connection only once the network has given an address', async () => {
    const { status, after, shown, press } = await open('Ethernet', {
      [EventsDescriptor.GetIsRemoteManagementEnabled]: () => false,
    });
    const connect = async () => {
      document.querySelector<HTMLElement>('[role=dialog] [role=combobox]')!.click();
      await after(10);
      document.querySelector<HTMLElement>('[role=option]')!.click();
      await after(10);
      await press('Connect');
    };
    await connect();
    await after(16_000);
    expect(shown()).toContain('Connection failed');

    await press('OK');
    await connect();
    // The address arrives only after the second attempt has begun, and has to be noticed within
    // about a second.
    status.ipAddress = '192.168.10.41';
    await after(1000);
    expect(shown()).toContain('192.168.10.41');
  });
});
