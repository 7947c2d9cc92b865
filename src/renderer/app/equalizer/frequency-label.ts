/**
 * Labels a frequency, in kilohertz from 1000 up: 2500 gives "2.5kHz".
 */
export const frequencyLabel = (hertz: number): string => (hertz < 1000 ? `${hertz}Hz` : `${hertz / 1000}kHz`);
