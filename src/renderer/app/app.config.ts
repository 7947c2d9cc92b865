/*
 * Sets up what the whole window shares: change detection without zones, the routes, the location
 * strategy and the overlay defaults. It also builds a group of services at startup. Without zones,
 * a view is drawn again when a signal or another Angular notification asks for it, so a plain
 * field changed in a callback stays unseen.
 */
import { OVERLAY_DEFAULT_CONFIG } from '@angular/cdk/overlay';
import { LocationStrategy } from '@angular/common';
import {
  type ApplicationConfig,
  inject,
  provideEnvironmentInitializer,
  provideZonelessChangeDetection,
} from '@angular/core';
import { provideRouter } from '@angular/router';
import { routes } from './app.routes';
import { DesktopBridgeService } from './window/desktop-bridge.service';
import { CriticalStateService } from './window/critical-state.service';
import { DevicesService } from './devices/devices.service';
import { PageContextsService } from './page/page-contexts.service';
import { NetworkEffectsService } from './connection/network-effects.service';
import { NoHistoryLocationStrategy } from './window/no-history-location-strategy';
import { UpdateSnackService } from './updates/snacks/update-snack.service';
import { WindowService } from './window/window.service';

export const appConfig: ApplicationConfig = {
  providers: [
    provideZonelessChangeDetection(),
    provideRouter(routes),
    { provide: LocationStrategy, useClass: NoHistoryLocationStrategy },
    // Dialogs and menus stay below the notices of the window, whose place is set in the styles.
    { provide: OVERLAY_DEFAULT_CONFIG, useValue: { usePopover: false } },
    // They listen from the start, whatever page the window shows.
    provideEnvironmentInitializer(() => {
      inject(DesktopBridgeService);
      inject(DevicesService);
      inject(PageContextsService);
      inject(WindowService);
      // The result is dropped because building the service is the point: its constructor
      // subscribes to the connection status, and from then on it can open the offline notice.
      inject(NetworkEffectsService);
      inject(UpdateSnackService);
      inject(CriticalStateService);
    }),
  ],
};
