/*
 * Drives the network forms through their rendered DOM and checks both what the screen says and
 * what the component hands to its parent. Each test starts with open, which installs a fake
 * bridge, creates the component and returns helpers that find fields by their labels. The helpers
 * are asynchronous and wait for rendering, so each call has to be awaited before the next one or
 * an assertion. Steps within a test build on each other: entries and choices made earlier remain
 * part of the state that later expectations describe.
 */
import { type Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { NetworkAuthenticationEvents } from '@shared/events';
import {
  enumCertificateType,
  enumNetworkAuthMode,
  enumNetworkInterface,
  enumProxyType,
  enumWLANConnectionStatus,
  enumWLANProtocol,
} from '@shared/models';
import { installBridge } from '../../../testing/fake-bridge';
import { EthernetConnectionCredentialsComponent } from './ethernet-connection-credentials.component';
import { ManuallyAddWlanConnectionCredentialsComponent } from './manually-add-wlan-connection-credentials.component';
import { ProxySetupComponent } from './proxy-setup.component';
import { WlanConnectionCredentialsComponent } from './wlan-connection-credentials.component';
import { WlanListComponent } from './wlan-list.component';

/**
 * A short body between the BEGIN and END lines is enough for the forms tested here to count it as
 * a certificate.
 */
const certificate = '-----BEGIN CERTIFICATE-----\nMIIC\n-----END CERTIFICATE-----';
/**
 * Differs from the other certificate in one letter, so an assertion can tell which of the two
 * fields a value came from.
 */
const root = certificate.replace('MIIC', 'MIID');
const { MSCHAPv2, CERT } = enumNetworkAuthMode;
const { WPA_PERSONAL, WPA2_PERSONAL, WPA2_ENTERPRISE } = enumWLANProtocol;

/** Opens a form and fills it in as a user does, by what stands beside the fields. */
async function open<Form>(form: Type<Form>, inputs: Record<string, unknown>) {
  // The fake bridge names WPA_PERSONAL as the one unsecured protocol; the tests of the manual form
  // expect a warning for WPA-Personal and none for WPA2-Personal.
  installBridge({ [NetworkAuthenticationEvents.GetUnsecuredNetworkProtocols]: () => [WPA_PERSONAL] });
  TestBed.configureTestingModule({ providers: [provideRouter([])] });
  const fixture = TestBed.createComponent(form);
  const element: HTMLElement = fixture.nativeElement;
  // Tests call this again later to play the parent that changes its inputs while the form is open.
  const set = async (values: Record<string, unknown>) => {
    for (const [name, value] of Object.entries(values)) fixture.componentRef.setInput(name, value);
    await fixture.whenStable();
  };
  // Reading a required input that has no value throws, so the inputs are given before the first
  // rendering is awaited.
  await set(inputs);

  // Searches afresh on each call, because fields come and go with the choices made. An accessible
  // name wins over the text of the label; the attribute is read as well for a DOM that lacks the
  // ariaLabel property. The switch in the root toggle, for example, is found by the trimmed text
  // of the label around it. Without a match the next access throws and the test fails there.
  const named = (label: string) =>
    [...element.querySelectorAll<HTMLInputElement>('input, textarea')].find(
      (field) =>
        (field.ariaLabel ?? field.getAttribute('aria-label') ?? field.labels?.[0]?.textContent.trim()) ===
        label,
    )!;
  // Assigning a value from a script fires no event, so the input event is sent by hand. The wait
  // after each entry lets the form render before the next field is looked up.
  const fill = async (entries: Record<string, string>) => {
    for (const [label, text] of Object.entries(entries)) {
      named(label).value = text;
      named(label).dispatchEvent(new Event('input'));
      await fixture.whenStable();
    }
  };
  // The dropdown is the first one whose text contains the caption, but the option has to match its
  // label exactly. Options are searched in the whole document, so a list that is drawn outside the
  // form's own element is found too.
  const choose = async (caption: string, label: string) => {
    [...element.querySelectorAll('app-dropdown-control')]
      .find(({ textContent }) => textContent.includes(caption))!
      .querySelector<HTMLElement>('[role=combobox]')!
      .click();
    await fixture.whenStable();
    [...document.querySelectorAll<HTMLElement>('[role=option]')]
      .find((option) => option.textContent.trim() === label)!
      .click();
    await fixture.whenStable();
  };
  // Works for switches, checkboxes and other inputs; a plain button is not among the elements that
  // named searches.
  const press = async (label: string) => {
    named(label).click();
    await fixture.whenStable();
  };
  // Gives the form another 350 ms of real time after the press, then waits for it to settle again.
  // Each use lengthens its test by that much.
  const step = async (label: string) => {
    await press(label);
    await new Promise((resolve) => setTimeout(resolve, 350));
    await fixture.whenStable();
  };
  const text = () => element.textContent;
  // The component instance is handed out too, so that a test can hold its public members against
  // the visible text.
  return { form: fixture.componentInstance, element, set, fill, choose, press, step, text };
}

const camera = { deviceId: '1', deviceName: 'Room' };

describe('The login of a wired network', () => {
  // With both kinds of login supported, the tests can switch between None, MSCHAPv2 and
  // Certificate in one form.
  const supported = { isEthernetCredentialsSupported: true, isEthernetCertificateSupported: true };
  const openForm = () => open(EthernetConnectionCredentialsComponent, { ...camera, ...supported });

  it('is complete once the chosen method has what it needs', async () => {
    const { form, choose, fill, step } = await openForm();
    // Collects seven answers in order: nothing chosen, None, user name only, user name and
    // password, Certificate chosen, its second step opened, and certificate entered. They are
    // compared in one go at the end, so a new call of note needs a new entry in the expected list.
    const isComplete = [!form.isDisabled()];
    const note = () => isComplete.push(!form.isDisabled());

    await choose('EAP method', 'None');
    note();
    await choose('EAP method', 'MSCHAPv2 (credentials)');
    await fill({ Username: 'room' });
    note();
    await fill({ Password: 'welcome-in' });
    note();
    // Read before the method changes, since the same getter answers differently afterwards.
    expect(form.credentials).toEqual({
      userName: 'room',
      password: 'welcome-in',
      connectionType: enumNetworkInterface.ETHERNET,
      networkAuthMode: MSCHAPv2,
    });

    await choose('EAP method', 'Certificate');
    note();
    await step('Step 2');
    note();
    await fill({ 'Enter certificate code': certificate });
    note();
    expect(isComplete).toEqual([false, true, false, true, false, false, true]);
    // What was typed for MSCHAPv2 must not travel along with a login by certificate.
    expect(form.credentials).toMatchObject({ userName: '', password: '', networkAuthMode: CERT });
  });

  it('counts only what is on the screen', async () => {
    const { form, choose, fill, press, step } = await openForm();
    await choose('EAP method', 'MSCHAPv2 (credentials)');
    await fill({ Username: 'room', Password: 'welcome-in' });
    await press('Root certificate for authentication server');
    // The switch is on but its field is still empty, so a form that was complete a moment ago no
    // longer is.
    expect(form.isDisabled()).toBe(true);
    await fill({ 'Enter root certificate code': root });
    expect([form.isDisabled(), form.getCertificates()]).toEqual([
      false,
      [{ certificateType: enumCertificateType.IEEE8021X_SERVER_CA, certificate: root }],
    ]);
    // The second press turns the switch off: the root certificate no longer counts, and the form
    // is complete without it.
    await press('Root certificate for authentication server');
    expect([form.isDisabled(), form.getCertificates()]).toEqual([false, []]);

    await choose('EAP method', 'Certificate');
    await step('Step 2');
    await fill({ 'Enter certificate code': certificate });
    await press('Root certificate for authentication server');
    await fill({ 'Enter root certificate code': root });
    // The root certificate comes first in the list although it was entered last.
    expect(form.getCertificates().map((one) => one.certificate)).toEqual([root, certificate]);
    // With None neither certificate field applies, so both entries are left out and nothing more
    // is needed.
    await choose('EAP method', 'None');
    expect([form.isDisabled(), form.getCertificates()]).toEqual([false, []]);
  });

  it('says what to verify until the next attempt or another method', async () => {
    const { set, choose, press, text } = await openForm();
    await choose('EAP method', 'MSCHAPv2 (credentials)');
    await set({ connectionFailed: true });
    expect(text()).toContain('Verify your credentials and try again.');
    // Turning on the root certificate widens the advice to the certificate while the same failure
    // is still being shown.
    await press('Root certificate for authentication server');
    expect(text()).toContain('Verify your credentials and certificate, then try again.');

    // connectionFailed stays true from here on. A running attempt hides the message, its end
    // brings it back, and choosing another method removes it although the input has not changed.
    await set({ connectionVerifying: true });
    expect(text()).not.toContain('failed');
    await set({ connectionVerifying: false });
    expect(text()).toContain('Authentication failed');
    await choose('EAP method', 'Certificate');
    expect(text()).not.toContain('failed');
  });
});

describe('The login of a wireless network', () => {
  // The lengths sit on both sides of each limit: 7 and 8, 63 and 64 for a personal network, 55 and
  // 56 for the MSCHAPv2 password of an enterprise network.
  it.each([
    [WPA2_PERSONAL, 7, 'The password must be minimum 8 characters.'],
    [WPA2_PERSONAL, 8, ''],
    [WPA2_PERSONAL, 63, ''],
    [WPA2_PERSONAL, 64, 'The password must be maximum 63 characters.'],
    [WPA2_ENTERPRISE, 55, ''],
    [WPA2_ENTERPRISE, 56, 'The password must be maximum 55 characters.'],
  ])(
    'of protocol %i with a password of %i characters is answered "%s"',
    async (connection, length, problem) => {
      const { form, choose, fill, text } = await open(WlanConnectionCredentialsComponent, {
        ...camera,
        connection,
      });
      // An enterprise protocol draws the authentication fields, where the password belongs to the
      // MSCHAPv2 method; a personal one shows its password field straight away.
      if (connection === WPA2_ENTERPRISE) await choose('EAP method', 'MSCHAPv2 (credentials)');
      await fill({ Password: 'x'.repeat(length) });
      // For a personal network, 64 characters have to give true twice: the form is blocked and the
      // message about the maximum of 63 is on the screen.
      expect([form.isDisabled(), text().includes(problem)]).toEqual([problem !== '', true]);
    },
  );

  it.each([
    ['INVALID_PSK', 'Authentication failed. Verify your password and try again.'],
    ['NETWORK_NOT_FOUND', 'Network not found. Check your network and try again.'],
    ['CONNECTION_FAILED', 'Connection failed. Please try again.'],
  ] as const)('explains %s', async (status, explanation) => {
    // The rows hold the names of the enum members so that the titles of the tests show words; the
    // value is looked up here.
    const connectionStatus = enumWLANConnectionStatus[status];
    const inputs = { ...camera, connection: WPA2_PERSONAL, connectionStatus };
    expect((await open(WlanConnectionCredentialsComponent, inputs)).text()).toContain(explanation);
  });
});

describe('A network that is entered by hand', () => {
  const openForm = () =>
    open(ManuallyAddWlanConnectionCredentialsComponent, { ...camera, isWlanCertificateSupported: true });

  it('has a name, a protocol and a password of its own', async () => {
    const { form, choose, fill, press, text } = await openForm();
    // A space is a valid character in an SSID, so the leading one has to reach the credentials
    // untrimmed.
    await fill({ 'Network SSID': ' Board Room' });
    await choose('Security', 'WPA-Personal');
    await fill({ Password: 'for-the-other' });
    expect(text()).toContain('WPA protocols do not meet current security standards');

    await choose('Security', 'WPA2-Personal');
    // The password typed for WPA-Personal does not carry over to the new protocol, so the form is
    // incomplete again; the warning about WPA has gone as well.
    expect([form.isDisabled(), text().includes('security standards')]).toEqual([true, false]);
    await press('Fast Transition (802.11r)');
    await fill({ Password: 'welcome-in' });

    expect([form.isDisabled(), form.credentials]).toEqual([
      false,
      {
        SSID: ' Board Room',
        wlanProtocol: WPA2_PERSONAL,
        fastTransition: true,
        userName: '',
        password: 'welcome-in',
        connectionType: enumNetworkInterface.WLAN,
        networkAuthMode: enumNetworkAuthMode.NONE,
      },
    ]);
    // One character above the limit of 32, with everything else still valid, so the name alone
    // blocks the form.
    await fill({ 'Network SSID': 'x'.repeat(33) });
    expect([form.isDisabled(), text().includes('The SSID must be 1-32 characters')]).toEqual([true, true]);
  });

  it('tells how the last attempt went until another protocol is chosen', async () => {
    const { set, choose, text } = await openForm();
    await choose('Security', 'WPA2-Personal');
    await set({ connectionStatus: enumWLANConnectionStatus.INVALID_PSK });
    expect(text()).toContain('Verify your password');
    // The status input still says INVALID_PSK; choosing another protocol is enough to hide the
    // message.
    await choose('Security', 'WPA-Personal');
    expect(text()).not.toContain('Verify your password');
  });

  it('needs no password where there is a certificate', async () => {
    const { form, choose, fill, step } = await openForm();
    await fill({ 'Network SSID': 'Ostrel Office' });
    await choose('Security', 'WPA2-Enterprise');
    await choose('EAP method', 'MSCHAPv2 (credentials)');
    // MSCHAPv2 with nothing entered is incomplete, which shows that the certificate alone makes
    // the difference below.
    expect(form.isDisabled()).toBe(true);
    await choose('EAP method', 'Certificate');
    await step('Step 2');
    await fill({ 'Enter certificate code': certificate });
    expect(form.isDisabled()).toBe(false);
  });
});

describe('The list of networks', () => {
  // Base values for one network; each test spreads them and sets the fields it is about.
  const found = { SSID: 'Office', BSSID: 1, frequency: 5220, signalStrength: -50, suffix: '' };

  it('keeps the focus on a network that gets another access point and another place', async () => {
    const networks = ['Beta', 'Office'].map((SSID) => ({ ...found, SSID, protocols: [[2, true]] }));
    const { set, element } = await open(WlanListComponent, { model: networks });
    // An element outside the document cannot take the focus, so the list is put into the body here
    // and removed at the end.
    document.body.append(element);
    const row = element.querySelectorAll<HTMLElement>('li button')[1];
    row.focus();
    // Swaps the two networks and gives Office a new BSSID and frequency; of what the test varies,
    // only the SSID still identifies it.
    await set({ model: [{ ...networks[1], BSSID: 2, frequency: 5745 }, networks[0]] });
    // toBe compares the nodes themselves: the row that was second is now first and still has the
    // focus, so it was kept and not rebuilt.
    expect(document.activeElement).toBe(row);
    expect(element.querySelector('li button')).toBe(row);
    element.remove();
  });

  it('warns of the network that was picked, also on the way back to it', async () => {
    const network = { ...found, isNetworkSecure: false, protocols: [[WPA_PERSONAL, false]] };
    // The selection is given from the start, without a click, as it is when the user returns to
    // the list.
    const { text } = await open(WlanListComponent, { model: [network], selectedWlanNetwork: network });
    expect(text()).toContain('may not be secure');
  });
});

describe('ProxySetupComponent', () => {
  const openForm = () => open(ProxySetupComponent, { isOpen: true, isProxyRootCertificationSupported: true });

  it('gives the usual port of the type, and a certificate only where one is asked for', async () => {
    const { form, fill, press } = await openForm();
    await fill({ 'Server address': 'proxy.ostrel.example/x' });
    expect(form.valid()).toBe(false); // seven letters are no top-level part
    await fill({ 'Server address': 'https://proxy.ostrel.test' });
    // No port was typed, so the type HTTP supplies 3128; with the switch off there is no
    // certificate to hand over.
    expect([form.valid(), form.rootCertificate, form.proxySettings]).toEqual([
      true,
      undefined,
      {
        type: enumProxyType.HTTP,
        url: 'https://proxy.ostrel.test',
        port: 3128,
        username: '',
        password: '',
        proxyrootcertcode: '',
      },
    ]);

    // A good address is not enough once the switch asks for a certificate that is still missing.
    await press('Use CA certificate');
    expect(form.valid()).toBe(false);
    // The port is read as a decimal number, so the leading zero is dropped and 080 becomes 80.
    await fill({ 'Enter CA certificate code': root, 'Port number': '080' });
    expect([form.valid(), form.rootCertificate?.certificate, form.proxySettings]).toEqual([
      true,
      root,
      expect.objectContaining({ port: 80, proxyrootcertcode: root }),
    ]);
  });

  // Each refused row misses the pattern in its own way: a port appended, an octet above 255, a
  // capital letter, no top-level part, and a scheme other than http or https.
  it.each([
    ['192.0.2.1', true],
    ['http://my-proxy.ostrel.test/path?a=b', true],
    ['192.0.2.1:3128', false],
    ['192.0.2.256', false],
    ['Proxy.ostrel.test', false],
    ['proxy', false],
    ['javascript:alert.test', false],
  ])('takes %s as an address: %s', async (address, isTaken) => {
    const { form, fill, text } = await openForm();
    await fill({ 'Server address': address });
    // The message has to appear exactly when the address is refused.
    expect([form.valid(), text().includes('Input error.')]).toEqual([isTaken, !isTaken]);
  });
});
