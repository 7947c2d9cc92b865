export class DiagnosticsService {
  async generateDiagnosticsReport(_filePath: string): Promise<void> {
    throw new Error('There is no diagnostics report yet');
  }

  cancelOperation(): void {}
}
