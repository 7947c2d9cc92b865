// A page for developers: every shared control in its states. `npm run controls` serves it, `ng build -c controls`
// builds it for tests. The program itself doesn't contain it.
import { bootstrapApplication } from '@angular/platform-browser';
import { appConfig } from '../app/app.config';
import { installBridge } from '../testing/fake-bridge';
import { ControlsComponent } from './controls.component';

installBridge();
void bootstrapApplication(ControlsComponent, appConfig);
