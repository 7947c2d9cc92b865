import { Pipe, type PipeTransform } from '@angular/core';

/** What a metre is on screen. Stored lengths are metres, so a different factor would move them. */
export const roomBoundaryFeetConverterValue = 3.3;

const toTenths = (value: number): number => Math.round(value * 10) / 10;

/** Lengths are kept in metres everywhere; feet exist on screen only. */
@Pipe({ name: 'unitConversion' })
export class UnitConversionPipe implements PipeTransform {
  transform(value: number | null | undefined, unit: string | undefined, displayUnit: boolean): string {
    if (!value) return '';
    const shown = unit === 'ft' ? this.convertToFeet(value) : toTenths(value);
    return `${shown.toFixed(1)}${displayUnit ? unit : ''}`;
  }

  convertToFeet(metres: number): number {
    return toTenths(metres * roomBoundaryFeetConverterValue);
  }

  convertToMeters(feet: number | string): number {
    return Number(feet) / roomBoundaryFeetConverterValue;
  }
}
