import { bootstrapApplication } from '@angular/platform-browser';
import { AppComponent } from './app/app.component';
import { appConfig } from './app/app.config';
import { routes } from './app/app.routes';

// The first page's own code comes while the framework starts.
const [firstPath] = location.hash.slice(1).split('/');
void routes.find(({ path }) => path === (firstPath || 'devices'))?.loadComponent?.();

// eslint-disable-next-line no-console -- without a started page nothing else can tell
bootstrapApplication(AppComponent, appConfig).catch((error) => console.error(error));
