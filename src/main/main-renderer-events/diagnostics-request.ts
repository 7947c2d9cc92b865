import { WindowType } from '@shared/models';
import { type AppConfigurationService } from '../services/settings/app-configuration.service';
import { type DiagnosticsService } from '../services/diagnostics/diagnostics.service';
import { type DialogService } from '../services/windows/dialog.service';
import { type WindowService } from '../services/windows/window.service';

interface Services {
  appConfiguration: Pick<AppConfigurationService, 'defaultDiagnosticsOutputFileName'>;
  diagnostics: Pick<DiagnosticsService, 'generateDiagnosticsReport'>;
  dialogs: Pick<DialogService, 'showSaveDialogZip'>;
  windows: Pick<WindowService, 'queryWindowsOfType' | 'setCriticalState'>;
}

/** One report at a time, from the question where to put it to its end. */
export class DiagnosticsRequest {
  private isUnderWay = false;

  constructor(private readonly services: Services) {}

  /** Resolves the chosen file when the report has begun, or an empty text when there will be none. */
  async start(): Promise<string> {
    if (this.isUnderWay) return '';
    this.isUnderWay = true;
    let file = '';
    try {
      file = await this.chooseFile();
      if (file) void this.write(file);
    } finally {
      if (!file) this.isUnderWay = false;
    }
    return file;
  }

  private async chooseFile(): Promise<string> {
    const { appConfiguration, dialogs, windows } = this.services;
    const window = windows.queryWindowsOfType(WindowType.Main).first?.browser;
    return window ? dialogs.showSaveDialogZip(window, appConfiguration.defaultDiagnosticsOutputFileName) : '';
  }

  private async write(file: string): Promise<void> {
    const { diagnostics, windows } = this.services;
    windows.setCriticalState('report', true);
    await new Promise(setImmediate); // the page gets its answer before it hears how far the report is
    try {
      await diagnostics.generateDiagnosticsReport(file);
    } finally {
      windows.setCriticalState('report', false);
      this.isUnderWay = false;
    }
  }
}
