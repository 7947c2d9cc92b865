/*
 * Checks that each page named in windowPages has a top-level route.
 */
import { windowPages } from '@shared/models';
import { routes } from './app.routes';

it.each(Object.entries(windowPages))('has a page for the window %s', (_type, page) => {
  expect(routes.map(({ path }) => path)).toContain(page);
});
