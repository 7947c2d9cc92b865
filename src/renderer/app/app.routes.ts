/*
 * Maps addresses to the components that the router draws in the window's outlet. The bare address
 * leads to the device list; pathMatch 'full' limits that redirect to the empty address, since an
 * empty path would otherwise match the start of every address. Two pages are children, so they are
 * drawn in an outlet of their parent and the parent stays in place around them.
 */
import { inject } from '@angular/core';
import { type Routes } from '@angular/router';
import { DevicesComponent } from './devices/list/devices.component';
import { UnsavedEditsService } from './window/unsaved-edits.service';

/** The address decides what a window shows. Each page but the first is loaded when it is opened. */
export const routes: Routes = [
  { path: '', pathMatch: 'full', redirectTo: 'devices' },
  {
    path: 'devices',
    component: DevicesComponent, // most people see no other page: it must not be a second download
    children: [
      {
        path: 'device',
        // The full address is 'devices/device'. The router runs the canDeactivate function in an
        // injection context, which is why it can call inject; the answer of mayLeave decides
        // whether the navigation away from the device goes on.
        loadComponent: () => import('./devices/page/device.component').then((m) => m.DeviceComponent),
        canDeactivate: [() => inject(UnsavedEditsService).mayLeave()],
      },
    ],
  },
  {
    path: 'dashboard',
    // A path that windowPages names has to stay at this top level, because app.routes.spec.ts
    // doesn't look into children.
    loadComponent: () => import('./devices/dashboard/dashboard.component').then((m) => m.DashboardComponent),
  },
  {
    path: 'dashboard-video',
    loadComponent: () =>
      import('./video/desk-camera/dashboard-video.component').then((m) => m.DashboardVideoComponent),
  },
  {
    path: 'camera-controller',
    loadComponent: () =>
      import('./video/controller/camera-controller.component').then((m) => m.CameraControllerComponent),
  },
  {
    path: 'preview-popout',
    loadComponent: () => import('./video/preview-popout.component').then((m) => m.PreviewPopoutComponent),
  },
  {
    path: 'room-boundary-preview-window',
    loadComponent: () =>
      import('./room-boundary/room-boundary-template-preview-window.component').then(
        (m) => m.RoomBoundaryTemplatePreviewWindowComponent,
      ),
  },
  {
    path: 'whiteboard-setup',
    loadComponent: () =>
      import('./video/whiteboard/whiteboard-setup-window.component').then(
        (m) => m.WhiteboardSetupWindowComponent,
      ),
  },
  {
    path: 'whiteboard-view',
    loadComponent: () =>
      import('./video/whiteboard/whiteboard-view-window.component').then(
        (m) => m.WhiteboardViewWindowComponent,
      ),
  },
  {
    path: 'music-equalizer',
    loadComponent: () =>
      import('./equalizer/music-equalizer.component').then((m) => m.MusicEqualizerComponent),
  },
  {
    path: 'updates',
    // OfflineSnackComponent navigates to '/updates' and compares the router's url with the same
    // text, so a new path here has to be changed there too.
    loadComponent: () => import('./updates/page/updates.component').then((m) => m.UpdatesComponent),
  },
  {
    path: 'pairing',
    loadComponent: () => import('./pairing/pairing.component').then((m) => m.PairingComponent),
  },
  {
    path: 'settings',
    loadComponent: () => import('./settings/settings.component').then((m) => m.SettingsComponent),
  },
  {
    path: 'feedback',
    loadComponent: () => import('./support/feedback/feedback.component').then((m) => m.FeedbackComponent),
  },
  {
    path: 'help',
    loadComponent: () => import('./support/help/help.component').then((m) => m.HelpComponent),
    children: [
      {
        path: 'term-conditions',
        // Reached as 'help/term-conditions'. The path is relative to its parent and has no slash
        // in front.
        loadComponent: () =>
          import('./support/help/terms/terms-conditions.component').then((m) => m.TermsConditionsComponent),
      },
    ],
  },
  {
    path: 'exit-confirmation',
    loadComponent: () =>
      import('./updates/exit-confirmation.component').then((m) => m.ExitConfirmationComponent),
  },
];
