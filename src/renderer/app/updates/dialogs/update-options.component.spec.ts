/*
 * Checks that the language list follows a prescribed choice that changes after the first
 * rendering, by giving one component instance several questions in a row.
 */
import { TestBed } from '@angular/core/testing';
import { ShowFirmwareUpdateStep as Step, enumFirmwareOptionGUIDS as Option } from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { type DeviceUpdateRow } from '../device-update-row';
import { UpdateOptionsComponent } from './update-options.component';

it('shows the language that is prescribed by now, also while the question is open', () => {
  installBridge({});
  const options = TestBed.createComponent(UpdateOptionsComponent);
  const languages = [
    { id: 1, value: 'English' },
    { id: 2, value: 'German' },
  ];
  const shownWith = (prescribed?: string) => {
    const device = {
      canModUpdateOptions: true,
      languages,
      updateOptions: [],
      isLanguagesOndrixManaged: !!prescribed,
      requiredUpdateOptions: [{ id: Option.LANG, value: prescribed }],
    } as unknown as DeviceUpdateRow;
    // Each call makes a new device and question, so the input signal sees a change.
    options.componentRef.setInput('question', { step: Step.ConfirmAndOptionsUpdate, device });
    options.detectChanges();
    return (options.nativeElement as HTMLElement).querySelector('[role=combobox]')?.textContent.trim();
  };
  // The order counts, as the fixture is shared: "1" prescribes English, "2" then replaces it with
  // German, and no argument lifts the prescription.
  expect([shownWith('1'), shownWith('2'), shownWith()]).toEqual(['English', 'German', 'Select']);
});
