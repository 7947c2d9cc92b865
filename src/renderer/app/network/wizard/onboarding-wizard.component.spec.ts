import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { DeviceManagementEvents } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { OnboardingWizardComponent } from './onboarding-wizard.component';

it('replaces no password before the camera has said whether it has one', async () => {
  let answer: (isProtected: [boolean]) => void = () => undefined;
  const answered = new Promise<[boolean]>((resolve) => (answer = resolve));
  installBridge({ [DeviceManagementEvents.GetDevicePasswordProtection]: () => answered });
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const wizard = TestBed.createComponent(OnboardingWizardComponent);
  wizard.componentRef.setInput('device', { deviceId: '1', deviceName: 'Vidora' } as SerializedDevice);
  wizard.componentRef.setInput('close', () => undefined);
  wizard.autoDetectChanges();

  const find = (selector: string, text: string) =>
    [...document.querySelectorAll<HTMLElement>(selector)].find(
      ({ textContent, isConnected }) => isConnected && textContent.trim() === text,
    );
  const press = async (text: string, selector = 'button') =>
    (await vi.waitUntil(() => find(`[role=dialog] ${selector}`, text))).click();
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
