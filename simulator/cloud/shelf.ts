import files from './data/firmware.json';
import { type Product, products } from './products';

export interface Release {
  version: string;
  releaseDate: string;
  /** Of the device behind this one. */
  childVersion?: string;
}

interface Language {
  id: string;
  value: string;
}

interface Region {
  id: string;
  name: string;
  languages: Language[];
}

/** The firmware of one device, as its data file tells it: newest release first. */
interface Entry {
  releases: Release[];
  languages?: Record<string, string>;
  regions?: Record<string, { name: string; languages: string[] }>;
}

export interface FirmwarePackage extends Release {
  deviceName: string;
  languages: Language[];
  regions: Region[];
}

const DAY_OF_FACTORY = '2026-01-15';

/** The maker's firmware. A device that no data file speaks of has the newest one already. */
export class FirmwareShelf {
  private readonly entries = new Map(Object.entries(structuredClone(files) as Record<string, Entry>));

  /** The name of a device's data file; ids are those that the device tells. */
  find(productId: number, variant: string | null): string | undefined {
    const candidates = Object.entries(products).filter(([, product]) => product.productId === productId);
    return (candidates.find(([, product]) => product.variant === variant) ?? candidates[0])?.[0];
  }

  add(name: string, release: Partial<Release> & { version: string }): void {
    const entry = this.entryOf(name);
    const newest = { releaseDate: new Date().toISOString().slice(0, 10), ...release };
    this.entries.set(name, { ...entry, releases: [newest, ...entry.releases] });
  }

  /** The next version for every device. */
  addForAll(): void {
    for (const name of Object.keys(products)) {
      const [major, minor] = this.entryOf(name).releases[0].version.split('.').map(Number);
      this.add(name, { version: `${major}.${minor + 1}.0` });
    }
  }

  packagesOf(name: string): FirmwarePackage[] {
    const { releases, languages = {}, regions = {} } = this.entryOf(name);
    const all = Object.entries(languages).map(([id, value]) => ({ id, value }));
    const { deviceName } = products[name];
    return releases.map((release) => ({
      ...release,
      deviceName,
      languages: all,
      regions: Object.entries(regions).map(([id, region]) => ({
        id,
        name: region.name,
        languages: all.filter((language) => region.languages.includes(language.id)),
      })),
    }));
  }

  private entryOf(name: string): Entry {
    return this.entries.get(name) ?? { releases: [factoryRelease(products[name])] };
  }
}

const factoryRelease = ({ firmware }: Product): Release => ({
  version: firmware,
  releaseDate: DAY_OF_FACTORY,
});
