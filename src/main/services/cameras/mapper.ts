/*
 * Turns camera API records into page rows in two passes. First mapProperties or mapControls builds
 * rows from the camera's descriptors, then a merge function writes the separately fetched values
 * into them, matched by guid or by control. The merges change the rows they are given and return
 * that same array, so callers hand in freshly mapped ones. mapToProperyValues goes the other way,
 * for writing settings back.
 */
import {
  type CameraPresetType,
  type ListKeyValue,
  type MorvaDeviceSetting,
  type SliderData,
} from '@shared/models';
import {
  type CameraControlDescriptor,
  type CameraControlValue,
  type CameraProperty,
  type CameraPropertyValue,
} from 'vidoraapi';

// Between the records of the camera API and those of the settings and control pages.

export const mapProperties = (properties: readonly CameraProperty[] = []): MorvaDeviceSetting[] =>
  properties.map(mapProperty);

/**
 * isDepedentsetting is true when at least one option has dependents, false when none has, and
 * undefined when the property has no options at all.
 */
const mapProperty = (property: CameraProperty): MorvaDeviceSetting => ({
  guid: property.guid,
  name: property.name,
  helpText: property.helpText,
  groupName: property.groupName,
  cntrlType: property.cntrlType,
  settingDataType: property.settingDataType,
  isDeviceRestart: property.isDeviceRestart,
  currValue: property.currValue,
  isDepedentsetting: property.listKeyValue?.some(({ dependents }) => dependents?.length),
  listKeyValue: (property.listKeyValue ?? []).map(mapListKeyValue),
});

const mapListKeyValue = ({
  key,
  value,
  dependentcount,
  dependents = [],
}: NonNullable<CameraProperty['listKeyValue']>[number]): ListKeyValue => ({
  key,
  value,
  dependentcount,
  dependents: dependents.map(({ guid, enableFlag }) => ({ GUID: guid, enableFlag })),
});

/**
 * A value whose guid matches no row is dropped, and a row without a value keeps the currValue of
 * its descriptor and gets no __disable.
 */
export function mergeValuesToSettings(
  values: readonly CameraPropertyValue[] | undefined,
  rows: MorvaDeviceSetting[],
): MorvaDeviceSetting[] {
  for (const { guid, currValueKey, isAvailable } of values ?? []) {
    const row = rows.find((one) => one.guid === guid);
    if (row) Object.assign(row, { currValue: currValueKey, __disable: !isAvailable });
  }
  return rows;
}

export const mapToProperyValues = (
  rows: readonly MorvaDeviceSetting[] = [],
): Pick<CameraPropertyValue, 'guid' | 'currValueKey'>[] =>
  rows.map(({ guid, currValue }) => ({ guid, currValueKey: currValue }));

/** What a control can do; its value and range come from `mergeValuesToSliders`. */
export type UnsetSlider = Omit<SliderData, 'currentValue' | 'autoEnabled' | 'range'> & Partial<SliderData>;

export const mapControls = (controls: readonly CameraControlDescriptor[] = []): UnsetSlider[] =>
  controls.map(mapControl);

/**
 * Availability starts out as true here, and the later merge of values does not touch it.
 */
const mapControl = (descriptor: CameraControlDescriptor): UnsetSlider => ({
  control: descriptor.control,
  group: descriptor.group as CameraPresetType,
  name: descriptor.name,
  tooltip: descriptor.description,
  isAvailable: true,
  hasAutoControl: descriptor.autoControl,
  autoControlTooltip: descriptor.autoControlDescription,
});

export function mergeValuesToSliders(
  values: readonly CameraControlValue[] | undefined,
  sliders: UnsetSlider[],
): SliderData[] {
  for (const { control, value, autoEnabled, min, max } of values ?? []) {
    const slider = sliders.find((one) => one.control === control);
    if (slider) Object.assign(slider, { currentValue: value, autoEnabled, range: { min, max } });
  }
  // The cast relies on a value for each control: a slider that got none still has no range.
  return sliders as SliderData[];
}
