import { Injectable, inject } from '@angular/core';
import { DesktopBridgeService } from '../../window/desktop-bridge.service';

/** Knows where the device SDK keeps its pictures. */
@Injectable({ providedIn: 'root' })
export class ResourceImageService {
  readonly localResourcePath = inject(DesktopBridgeService).getSdkResourcePath();
}
