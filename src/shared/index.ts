export * from './events';
export * from './models';
