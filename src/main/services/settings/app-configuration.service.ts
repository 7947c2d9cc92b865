/*
 * Works out whether the installation is managed, which address and package token it uses, and
 * where its folders and default output files lie. The first call of initialize logs the folders,
 * picks the first deployment file that exists, decodes its bytes and has them parsed as XML or
 * JSON; later calls return at once. Failures are logged and not thrown, which leaves address and
 * token empty. The path getters need no initialize, whereas the telemetry questions call it
 * themselves.
 */
import { OS } from '@shared/models';
import { app } from 'electron';
import { XMLParser } from 'fast-xml-parser';
import { readFileSync } from 'node:fs';
import os from 'node:os';
import { join, resolve } from 'node:path';
import { environment } from '../../environments/environment';
import { type LoggingService } from '../logging/logging.service';
import { type UtilityService } from '../platform/utility.service';

/**
 * Also part of folder and file names: a change moves the place where the deployment file for all
 * users is sought.
 */
const productName = 'Morva Pallex';

/** Sent in place of a package token by an installation that no IT department manages. */
const standaloneToken = 'QUIETMODEX';

const firstBuildOfWindows11 = 22000;

/**
 * A JSON file may lack either value; an XML file that lacks an element is an error instead.
 */
interface Deployment {
  readonly packageToken?: string;
  readonly ondrixUrl?: string;
}

/**
 * Whether an IT department manages the installation, and where the program's folders lie. The deployment file is
 * read once; a file that exists makes the installation managed, also when it can't be understood.
 */
export class AppConfigurationService {
  /**
   * These starting values are also what remains after a failed parse: managed, without address or
   * token. Only the absence of any file sets this to false.
   */
  managedByOndrix = true;
  ondrixUrl?: string = '';
  packageToken?: string = '';
  operatingSystem = OS.Unknown;

  private initialized = false;

  constructor(
    private readonly logging: Pick<LoggingService, 'info' | 'error'>,
    private readonly utility: Pick<UtilityService, 'currentOS' | 'fileExists' | 'getExecDirectory'>,
  ) {}

  initialize(): void {
    if (this.initialized) return;
    // Set before the work begins, so a failed attempt isn't repeated.
    this.initialized = true;
    this.operatingSystem = this.utility.currentOS;
    this.logFolders();
    this.logging.info('AppConfigurationService', 'initialize', 'initializing app');
    try {
      this.readDeployment();
    } catch (error) {
      this.logging.error('AppConfigurationService', 'initialize', 'failed to parse config file', error);
    }
    // Reached after a failed parse too, which then leaves two errors in the log.
    if (!this.ondrixUrl)
      this.logging.error('AppConfigurationService', 'initialize', 'ondrixConfigPath was not set');
  }

  getCanSendTelemetry(): boolean {
    // Asked too early, the address would still be empty and the answer wrongly no.
    this.initialize();
    // The address decides, not who manages the installation: a deployment file that names the
    // default address allows telemetry too.
    return this.ondrixUrl === environment.defaultOndrixUrl;
  }

  getShouldSendTelemetry(): boolean {
    return this.getCanSendTelemetry();
  }

  get isWindows10OrEarlier(): boolean {
    if (this.utility.currentOS !== OS.Windows) return false;
    const parts = os.release().split('.').slice(0, 3);
    // "10.0.19042" gives 19042, which is below 22000, so true. "10.0" gives 0 and is true as well.
    return (parseInt(parts.at(-1) ?? '', 10) || 0) < firstBuildOfWindows11;
  }

  /** The program's own folder; the settings file lies there too. */
  get appDataFolder(): string {
    return app.getPath('userData');
  }

  /** The folder that holds the folders of all programs. */
  get appDataPath(): string {
    return app.getPath('appData');
  }

  get appLogPath(): string {
    // Joining with "/" leaves a separator at the end of the path.
    return join(app.getPath('logs'), '/');
  }

  get sdkLogPath(): string {
    return join(this.appDataPath, 'MorvaSDK', '/');
  }

  get sdkResourcePath(): string {
    return join(this.appDataPath, 'MorvaSDK', 'Resources', '/');
  }

  get assetsResourceFolder(): string {
    return this.sdkResourcePath;
  }

  /**
   * Empty on other systems, and on Windows without the variable; readDeployment then leaves this
   * folder out.
   */
  get allUsersAppDataFolder(): string {
    return this.bySystem({
      [OS.Mac]: () => join('/Library/Application Support', productName, '/'),
      [OS.Windows]: () => folderBelow(process.env['ALLUSERSPROFILE'], productName),
    });
  }

  get commandLineUpdaterLogPath(): string {
    return this.bySystem({
      [OS.Mac]: () => join(this.appDataPath, 'MorvaFirmwareUpdate', '/'),
      [OS.Windows]: () => folderBelow(process.env['LOCALAPPDATA'], 'Morva'),
    });
  }

  get softphoneIntegratorLogsPath(): string {
    return this.bySystem({
      [OS.Mac]: () => join(this.appDataPath, 'Morva', '/'),
      [OS.Windows]: () => join(this.appDataFolder, '/'),
    });
  }

  get defaultDiagnosticsOutputFileName(): string {
    return join(this.documentsFolder, `${productName} Diagnostic Report.zip`);
  }

  get defaultExportRoomBoundaryTemplatesOutputFileName(): string {
    return join(this.documentsFolder, `${productName} - Roomwise.json`);
  }

  readonly defaultImportRoomBoundaryTemplatesFileType = 'json';

  get deviceSystemLogOutputFileName(): string {
    return join(resolve(this.appLogPath), 'device-system-log.tgz');
  }

  private get documentsFolder(): string {
    try {
      return app.getPath('documents');
    } catch {
      return app.getPath('desktop'); // the documents may lie on a server that is out of reach
    }
  }

  /**
   * The folders are functions so that only the one for the current system is worked out. A system
   * without an entry gets an empty text.
   */
  private bySystem(folders: Partial<Record<OS, () => string>>): string {
    return folders[this.utility.currentOS]?.() ?? '';
  }

  private readDeployment(): void {
    const allUsers = this.allUsersAppDataFolder;
    // The order is the precedence: all users, then the program's folder, then the user's own.
    const files = [
      ...(allUsers ? [{ path: join(allUsers, 'morvapallex.xml'), parse: parseXml }] : []),
      { path: join(this.utility.getExecDirectory(), 'morvapallex.xml'), parse: parseXml },
      { path: join(this.appDataFolder, 'morvapallex.json'), parse: parseJson },
    ];
    // Existence alone decides. When this file can't be parsed, the next one is not tried.
    const file = files.find(({ path }) => this.utility.fileExists(path));
    if (!file) {
      this.logging.info('AppConfigurationService', 'initializing from defaults');
      this.managedByOndrix = false;
      this.packageToken = standaloneToken;
      this.ondrixUrl = environment.defaultOndrixUrl;
      return;
    }
    this.logging.info('AppConfigurationService', 'initializing from', file.path);
    // Parsing ends before either value is assigned, so an error can't leave a token without its
    // address.
    const { packageToken, ondrixUrl } = file.parse(decodeText(readFileSync(file.path)));
    this.packageToken = packageToken;
    this.ondrixUrl = ondrixUrl;
  }

  private logFolders(): void {
    this.logging.info(
      `appPath: ${this.appDataFolder}`,
      `appData: ${this.appDataPath}`,
      `logsPath: ${this.appLogPath}`,
      `sdkLogPath: ${this.sdkLogPath}`,
      `cmdlinLogPath: ${this.commandLineUpdaterLogPath}`,
      `sdkResourcesPath: ${this.sdkResourcePath}`,
    );
    this.logging.info(
      `allUsersData: ${this.allUsersAppDataFolder}`,
      `exePath: ${this.utility.getExecDirectory()}`,
    );
  }
}

/** By the mark at its beginning: PowerShell writes UTF-16. */
function decodeText(bytes: Buffer): string {
  // A file that begins with "<?" gives "3c3f", which has no entry, so the decoder falls back to
  // UTF-8. It drops the mark itself.
  const encodings: Record<string, string> = { fffe: 'utf-16le', feff: 'utf-16be' };
  return new TextDecoder(encodings[bytes.toString('hex', 0, 2)]).decode(bytes);
}

/** Nothing when the outer folder isn't known: the name alone would lie in the working folder. */
const folderBelow = (folder: string | undefined, name: string): string =>
  folder ? join(folder, name, '/') : '';

function parseJson(text: string): Deployment {
  let file: Record<string, unknown>;
  try {
    file = JSON.parse(text) as typeof file;
  } catch {
    throw new Error('The file is not JSON'); // the parser's own words quote the file, token included
  }
  // A file that holds only null is valid JSON but throws here, and so counts as one that can't be
  // understood.
  const { PackageToken: packageToken, OndrixUrl: ondrixUrl } = file;
  return { packageToken: textOrNothing(packageToken), ondrixUrl: textOrNothing(ondrixUrl) };
}

const textOrNothing = (value: unknown) => (typeof value === 'string' ? value : undefined);

/**
 * What the parser returns with preserveOrder: a node maps an element's name to the list of its
 * children, or "#text" to a text.
 */
type XmlNode = Record<string, XmlNode[] | string>;

function parseXml(text: string): Deployment {
  // The order is kept so that the first element can be found. Blanks stay, and a token of digits
  // such as "007" remains text. References are left alone because decode replaces them.
  const parser = new XMLParser({
    preserveOrder: true,
    trimValues: false,
    parseTagValue: false,
    processEntities: false,
  });
  let document: XmlNode[];
  try {
    document = parser.parse(text) as XmlNode[];
  } catch {
    throw new Error('The file is not XML'); // as above
  }
  return { packageToken: firstText(document, 'PackageToken'), ondrixUrl: firstText(document, 'OndrixUrl') };
}

/** The text that the first element of the name begins with, wherever in the document it stands. */
function firstText(document: XmlNode[], name: string): string {
  const [element] = elements(document, name);
  if (!element) throw new Error(`The file has no element ${name}`);
  // An element that is empty or begins with another element gives an empty text, not an error.
  const text = element[0]?.['#text'];
  return typeof text === 'string' ? decode(text) : '';
}

/**
 * Goes into an element's children before its next sibling, so matches come in document order. As a
 * generator it goes no further than the caller asks.
 */
function* elements(nodes: XmlNode[], name: string): Generator<XmlNode[]> {
  for (const node of nodes)
    for (const [key, children] of Object.entries(node)) {
      // Texts have no children to search.
      if (!Array.isArray(children)) continue;
      if (key === name) yield children;
      yield* elements(children, name);
    }
}

const entities: Record<string, string> = { amp: '&', lt: '<', gt: '>', quot: '"', apos: "'" };
const reference = /&(?:(?<name>amp|lt|gt|quot|apos)|#(?<decimal>\d{1,7})|#x(?<hex>[\da-f]{1,6}));/gi;

function decode(text: string): string {
  // Goes over the text once: "&amp;lt;" becomes "&lt;" and is not turned into "<".
  return text.replace(reference, (whole, name?: string, decimal?: string, hex?: string) => {
    // The pattern ignores case but the table doesn't, so "&AMP;" stays as it is.
    if (name) return entities[name] ?? whole;
    const code = decimal ? parseInt(decimal) : parseInt(hex ?? '', 16);
    // fromCodePoint throws above this limit, which seven decimal or six hexadecimal digits can
    // exceed; such a reference stays as written.
    return code <= 0x10ffff ? String.fromCodePoint(code) : whole;
  });
}
