/*
 * Drives the password gate through its real dialog in the document, with a fake bridge answering
 * for the device. `open` starts a check for device '1' and hands back the pending promise, so that
 * each test can type a password, cancel or change the device before it looks at the result.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { DeviceManagementEvents } from '@shared/events';
import { type SerializedDevice } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { PasswordProtectionComponent } from './password-protection.component';

const device = (deviceId: string) => ({ deviceId }) as SerializedDevice;

describe('The password gate', () => {
  async function open(answers: Record<string, () => unknown>) {
    // The test's answers are spread last, so they replace the default of a protected device.
    installBridge({ [DeviceManagementEvents.GetDevicePasswordProtection]: () => [true], ...answers });
    TestBed.configureTestingModule({ providers: [provideRouter([])] });
    const gate = TestBed.createComponent(PasswordProtectionComponent);
    gate.componentRef.setInput('device', device('1'));
    await gate.whenStable();
    const checked = gate.componentInstance.check();
    // Marks a rejection as handled while the test is still busy elsewhere; `checked` itself still
    // rejects for the test that expects it.
    checked.catch(() => undefined);
    const enter = async (password: string) => {
      // The dialog appears only after the protection answer has arrived, so the field has to be
      // waited for.
      const field = await vi.waitUntil(() => document.querySelector<HTMLInputElement>('[role=dialog] input'));
      field.value = password;
      field.dispatchEvent(new Event('input'));
      // Unlike `submit()`, this fires the submit event that the component's handler depends on.
      field.form!.requestSubmit();
    };
    return { gate, checked, enter };
  }

  it('stands open where there is no password', async () => {
    const { checked } = await open({ [DeviceManagementEvents.GetDevicePasswordProtection]: () => [false] });
    expect(await checked).toBe(true);
    expect(document.querySelector('[role=dialog]')).toBeNull();
  });

  it('stays shut when nobody knows whether there is one', async () => {
    const { checked } = await open({
      [DeviceManagementEvents.GetDevicePasswordProtection]: () => Promise.reject(new Error('no answer')),
    });
    await expect(checked).rejects.toThrow('no answer');
  });

  it('asks once, whatever the user is let through to', async () => {
    const { gate, checked, enter } = await open({
      [DeviceManagementEvents.GetDevicePasswordValidation]: () => [true],
    });
    await vi.waitUntil(() => document.querySelector('[role=dialog]'));
    // The second check starts while the dialog is open, so it has to join the waiting one: one
    // dialog, one password, two results.
    const another = gate.componentInstance.check();
    await gate.whenStable();
    expect(document.querySelectorAll('[role=dialog]')).toHaveLength(1);
    await enter('sesame');
    expect(await Promise.all([checked, another])).toEqual([true, true]);
  });

  it.each([
    ['the user has cancelled', 'Escape'],
    ['the page shows another device', '2'],
  ])('opens for nobody once %s, even if the password was right', async (_case, then) => {
    let answer: (isRight: [boolean]) => void = () => undefined;
    // Keeps the validation pending until the test calls `answer`, which leaves room to cancel or
    // switch devices in between.
    const answered = new Promise<[boolean]>((resolve) => (answer = resolve));
    const { gate, checked, enter } = await open({
      [DeviceManagementEvents.GetDevicePasswordValidation]: () => answered,
    });
    await enter('sesame');

    if (then === 'Escape') document.querySelector<HTMLElement>('[role=dialog] [data-closes]')!.click();
    else gate.componentRef.setInput('device', device(then));
    // Lets the effect that compares the device ids run before the right answer arrives; otherwise
    // the order under test would not be certain.
    await gate.whenStable();
    answer([true]);

    expect(await checked).toBe(false);
  });
});
