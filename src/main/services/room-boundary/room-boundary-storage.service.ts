import { RoomBoundaryLimitsDefined as limits, type RoomBoundaryTemplate } from '@shared/models';
import { randomUUID } from 'node:crypto';
import * as v from 'valibot';
import { type Clock, systemClock } from '../../helpers/time';
import { type StorageService } from '../settings/storage.service';
import { storedList } from '../settings/stored-list';

const KEY = 'roomBoundaryTemplates';

/** More than anybody has rooms for; comparing each with each takes no time yet. */
export const MOST_TEMPLATES = 1_000;

/** What a camera watches, in centimetres; all empty when it watches the whole room. */
export interface RoomBoundary {
  width: number;
  depth: number;
  name: string;
}

type Boundary = RoomBoundary | RoomBoundaryTemplate;

/** Stands for a camera without a boundary. */
const noneTemplate = (): RoomBoundaryTemplate => ({ name: '' });

const isSetToNone = ({ width, depth, name }: Boundary): boolean => width === 0 && depth === 0 && name === '';

/** Cameras measure more finely than anybody who compares two rooms. */
const isEqual = (one: Boundary, other: Boundary): boolean =>
  one.name === other.name &&
  Math.round(one.width ?? NaN) === Math.round(other.width ?? NaN) &&
  Math.round(one.depth ?? NaN) === Math.round(other.depth ?? NaN);

const isWithin = (value: number | undefined, { min, max }: { min: number; max: number }): boolean =>
  typeof value === 'number' && value >= min && value <= max;

const isSensiblyNamed = ({ name }: Boundary): boolean => name.length <= limits.name.max;

/** Pages can send anything, and older versions stored it. */
const storedTemplate = v.object({ name: v.pipe(v.string(), v.nonEmpty()) });

const hasName = (boundary: Boundary): boolean => v.is(storedTemplate, boundary);

const byName = (one: RoomBoundaryTemplate, other: RoomBoundaryTemplate): number =>
  one.name.toLowerCase().localeCompare(other.name.toLowerCase());

/** The room boundaries that the user keeps. */
export class RoomBoundaryStorageService {
  constructor(
    private readonly storage: Pick<StorageService, 'getItem' | 'setItem' | 'keepItems'>,
    private readonly clock: Clock = systemClock,
  ) {}

  getRoomBoundaryTemplates(): RoomBoundaryTemplate[] {
    return this.read().sort(byName);
  }

  getRoomBoundaryTemplateBasedOnId(id: string): RoomBoundaryTemplate | undefined {
    return this.read().find((template) => template.id === id);
  }

  getTemplateBasedOnRoomBoundary(boundary: Boundary): RoomBoundaryTemplate | undefined {
    if (isSetToNone(boundary)) return noneTemplate();
    return this.getRoomBoundaryTemplates().find((template) => isEqual(template, boundary));
  }

  isRoomBoundaryAlreadyDefined(boundary: Boundary): boolean {
    return this.read().some((template) => isEqual(template, boundary));
  }

  isValidToSave(boundary: Boundary): boolean {
    return (
      isWithin(boundary.width, limits.width) && isWithin(boundary.depth, limits.depth) && hasName(boundary)
    );
  }

  /** What a camera may be given: a boundary that can be stored, or none. */
  isUsable(boundary: Boundary): boolean {
    return isSetToNone(boundary) || this.isValidToSave(boundary);
  }

  /** Tells whether it was stored: what is there already or could not be used is not. */
  saveRoomBoundaryTemplate(boundary: Boundary): boolean {
    return this.saveRoomBoundaryTemplates([boundary]).length > 0;
  }

  /** Returns those that were stored. */
  saveRoomBoundaryTemplates<Given extends Boundary>(boundaries: readonly Given[]): Given[] {
    const templates = this.read();
    const stored = boundaries.filter((boundary) => {
      const isUseful = this.isValidToSave(boundary) && isSensiblyNamed(boundary);
      if (!isUseful || templates.some((one) => isEqual(one, boundary))) return false;
      templates.push(this.createNewTemplateByRoomBoundary(boundary));
      return true;
    });
    if (stored.length === 0) return stored;
    if (templates.length > MOST_TEMPLATES)
      throw new Error(`No more than ${MOST_TEMPLATES} room boundaries can be kept.`);
    this.write(templates);
    return stored;
  }

  /** The template for what a camera holds. One that nobody knew yet is stored, for which a full disk is no obstacle. */
  saveTemplateByDeviceRoomBoundary(boundary: RoomBoundary): RoomBoundaryTemplate {
    const known = this.getTemplateBasedOnRoomBoundary(boundary);
    if (known) return known;
    if (!this.isValidToSave(boundary)) return noneTemplate();
    const template = this.createNewTemplateByRoomBoundary(boundary);
    this.storage.keepItems([[KEY, [...this.read(), template]]]);
    return template;
  }

  /** Tells whether it was stored. A room of any size, which an older version has stored, can be renamed as it is. */
  editRoomBoundaryTemplateName(edited: RoomBoundaryTemplate): boolean {
    const { id, name, width, depth } = edited;
    const stored = this.getRoomBoundaryTemplateBasedOnId(id ?? '');
    const isOnlyRenamed = stored?.width === width && stored?.depth === depth && hasName(edited);
    if (!stored || !isSensiblyNamed(edited) || !(isOnlyRenamed || this.isValidToSave(edited))) return false;
    this.write(
      this.read().map((template) => (template.id === id ? { ...template, name, width, depth } : template)),
    );
    return true;
  }

  removeRoomBoundaryTemplate(id: string): RoomBoundaryTemplate[] {
    this.write(this.getRoomBoundaryTemplates().filter((template) => template.id !== id));
    return this.getRoomBoundaryTemplates();
  }

  private createNewTemplateByRoomBoundary({ name, width, depth }: Boundary): RoomBoundaryTemplate {
    return {
      id: randomUUID(),
      templateCreationDate: new Date(this.clock.now()).toISOString(),
      name,
      width: Math.round(width ?? 0),
      depth: Math.round(depth ?? 0),
    };
  }

  private read(): RoomBoundaryTemplate[] {
    return storedList(this.storage.getItem(KEY), storedTemplate);
  }

  private write(templates: RoomBoundaryTemplate[]): void {
    this.storage.setItem(KEY, templates);
  }
}
