import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { DeviceManagementEvents, EventsDescriptorDevice, NetworkAuthenticationEvents } from '@shared/events';
import { type SerializedDevice, deviceSettingGuids, enumSettingCtrlType } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { OnboardingWizardComponent } from './onboarding-wizard.component';

function openWizard(): void {
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const wizard = TestBed.createComponent(OnboardingWizardComponent);
  wizard.componentRef.setInput('device', { deviceId: '1', deviceName: 'Vidora' } as SerializedDevice);
  wizard.componentRef.setInput('close', () => undefined);
  wizard.autoDetectChanges();
}

const find = (text: string, selector: string) =>
  vi.waitUntil(() =>
    [...document.querySelectorAll<HTMLElement>(`[role=dialog] ${selector}`)].find(
      ({ textContent, isConnected }) => isConnected && textContent.trim() === text,
    ),
  );
const press = async (text: string, selector = 'button') => (await find(text, selector)).click();

it('replaces no password before the camera has said whether it has one', async () => {
  let answer: (isProtected: [boolean]) => void = () => undefined;
  const answered = new Promise<[boolean]>((resolve) => (answer = resolve));
  installBridge({ [DeviceManagementEvents.GetDevicePasswordProtection]: () => answered });
  openWizard();
  await press('Start');
  await press('Next');
  await press('No', 'label');
  await press('Next');
  await press('Yes');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(document.querySelector('[role=dialog] input')).toBeNull();

  answer([true]);
  await vi.waitUntil(() => document.querySelector('[role=dialog] [aria-label="Current password"]'));
});

it('offers no password of its own where the organisation has prescribed one', async () => {
  const row = { guid: 'password', cntrlType: enumSettingCtrlType.PWDTEXTBOX };
  installBridge({
    [EventsDescriptorDevice.GetManagedDeviceSettings]: () => [{ id: row.guid, value: '' }],
    [DeviceManagementEvents.GetManagedDeviceHybridSettings]: () => [],
    [EventsDescriptorDevice.GetDeviceSettings]: () => [row],
  });
  openWizard();
  await press('Start');
  await press('Next');
  await press('No', 'label');
  await press('Next');
  const yes = (await find('Yes', 'button')) as HTMLButtonElement;
  await vi.waitUntil(() => yes.disabled);
});

const { ETHERNET_CONNECTION: ethernet, WLAN_CONNECTION: wlan } = deviceSettingGuids;

it.each([
  [{}, { Ethernet: 'chosen', 'Wi-Fi': 'free' }],
  [{ [wlan]: '0' }, { Ethernet: 'chosen', 'Wi-Fi': 'locked' }],
  [{ [ethernet]: '1' }, { Ethernet: 'chosen', 'Wi-Fi': 'locked' }],
  [{ [wlan]: '1' }, { Ethernet: 'locked', 'Wi-Fi': 'chosen' }],
  [{ [ethernet]: '0' }, { Ethernet: 'locked', 'Wi-Fi': 'chosen' }],
  [
    { [ethernet]: '0', [wlan]: '0' },
    { Ethernet: 'locked', 'Wi-Fi': 'locked' },
  ],
])('offers the networks that the organisation allows: with %j %j', async (prescribed, expected) => {
  installBridge({
    [EventsDescriptorDevice.GetManagedDeviceSettings]: () =>
      Object.entries(prescribed).map(([id, value]) => ({ id, value })),
    [DeviceManagementEvents.GetManagedDeviceHybridSettings]: () => [],
    [NetworkAuthenticationEvents.GetNetworkSupportedAuthentication]: () => ({
      credentials: true,
      certificate: true,
    }),
  });
  openWizard();
  await press('Start');
  await press('Next');
  await press('Yes', 'label');
  await press('Next');
  const stateOf = async (network: string) => {
    const radio = (await find(network, 'label')).querySelector('input')!;
    return radio.disabled ? 'locked' : radio.checked ? 'chosen' : 'free';
  };
  expect({ Ethernet: await stateOf('Ethernet'), 'Wi-Fi': await stateOf('Wi-Fi') }).toEqual(expected);
});
